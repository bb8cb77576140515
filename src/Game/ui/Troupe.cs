namespace Strovia.Game.ui;

/// <summary>The fighters below it are large and only stand there: whoever draws them may do so in every second picture.</summary>
public sealed class Troupe : Component
{
    /// <summary>There are two, 0 and 1.</summary>
    public int Number;
}
