namespace Strovia.Game.ui;

/// <summary>What a screen is, and so what it lies over. Of two that are the same, the one shown last lies on top.</summary>
public enum Layer
{
    /// <summary>The player is there and nowhere else: it ends whatever was open.</summary>
    Screen = 0,
    /// <summary>A picture over the arena, which nobody can press.</summary>
    Light = 1,
    /// <summary>Opened from a screen or a fight, which waits below until it is closed: shops, upgrades, charts, doors.</summary>
    Over = 200,
    /// <summary>Covers the others until the first of them stands.</summary>
    Start = 400,
    Question = 500,
    Waiting = 900,
    Curtain = 1000,
}
