namespace Strovia.Game.ui;

/// <summary>Blinks for a moment whenever it is shown, then hides itself.</summary>
public sealed class Blinking : Component
{
    private const double Seconds = 1.8, Period = .36, Lit = .25;

    private double shownAt;

    public override void OnEnable() => shownAt = RealSeconds;

    public override void OnFrame()
    {
        double age = RealSeconds - shownAt;
        node.Part<CanvasGroup>().Alpha = age % Period < Lit ? 1 : .15f;
        if (age >= Seconds) node.Active = false;
    }
}
