namespace Strovia.Game.ui;

/// <summary>Blinks for a moment whenever it is shown, then hides itself.</summary>
public sealed class BlinkAnimation : Component
{
    private const double TotalSeconds = 1.8, PeriodSeconds = .36, LitSeconds = .25;

    private double shownAt;

    public override void OnEnable() => shownAt = RealSeconds;

    public override void OnFrame()
    {
        double age = RealSeconds - shownAt;
        node.Part<CanvasGroup>().Alpha = age % PeriodSeconds < LitSeconds ? 1 : .15f;
        if (age >= TotalSeconds) node.Active = false;
    }
}
