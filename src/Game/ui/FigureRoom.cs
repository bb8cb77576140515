namespace Strovia.Game.ui;

/// <summary>
/// The room that a screen has for a fighter, in pixels from the place between his feet. Whoever draws him makes him smaller and moves him
/// aside until his outline is within, with all brushes, horns and tails.
/// </summary>
public sealed class FigureRoom : Component
{
    /// <summary>Left is below 0.</summary>
    public float Left, Right, Height;
}
