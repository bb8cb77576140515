namespace Strovia.Game.core;

/// <summary>The mode that is played. Screens set only this: properties such as <see cref="Global.isStory"/> are derived from it.</summary>
public enum GameMode
{
    /// <summary>No mode yet: the title is open, or an arena was started by itself.</summary>
    None,
    Story, Training, Arcade,
    /// <summary>Two teams on this machine alone.</summary>
    Versus,
    /// <summary>Two teams in an online room. All machines simulate the same fight, unless the room is relaxed (<see cref="Global.isAsync"/>).</summary>
    OnlineVersus,
    /// <summary>The cooperative story in an online room. Each machine simulates its own player's objects and tells the others.</summary>
    Tour,
}
