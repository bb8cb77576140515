namespace Strovia.Game.match;

/// <summary>
/// Makes a meter a health bar: green, yellow from a half on, red in the last quarter, or in a colour of its own; in that quarter it
/// flashes. What was just lost stays white for a moment, then shrinks away.
/// </summary>
public sealed class HealthMeter : Component
{
    private const int StaysSteps = 20, ShrinksSteps = 15, FlashSteps = 25;
    private const float FlashLight = .45f;

    /// <summary>Where the colour says whose bar it is.</summary>
    public Rgba? Own;

    private float value = -1, shrinkage;
    private int stays;

    public override void OnStep()
    {
        Skin bar = Get<Skin>();
        if (bar.Value < value)
        {
            if (stays == 0 && bar.Before <= value) bar.Before = value;
            stays = StaysSteps;
        }
        else if (stays > 0 && --stays == 0) shrinkage = (bar.Before - bar.Value) / ShrinksSteps;
        else if (stays == 0 && bar.Before > 0) bar.Before = bar.Before - shrinkage > bar.Value ? bar.Before - shrinkage : 0;
        value = bar.Value;
        bar.Color = Own ?? (value > .5f ? Tones.Green : value > .25f ? Tones.Yellow : Tones.Red);
        if (value <= .25f && Common.frameCount % FlashSteps < FlashSteps / 2) bar.Color = Rgba.Lerp(bar.Color, Rgba.White, FlashLight);
    }
}
