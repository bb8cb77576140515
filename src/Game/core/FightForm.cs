namespace Strovia.Game.core;

/// <summary>What is played. Choosing a form is all that it takes: names such as <see cref="Global.isStory"/> follow from it.</summary>
public enum FightForm
{
    /// <summary>Nothing yet: the title is open, or an arena was started by itself.</summary>
    None,
    Story, Training, Arcade,
    /// <summary>Two teams on this machine alone.</summary>
    Versus,
    /// <summary>Two teams in a room with others, where everybody simulates everything alike.</summary>
    OnlineVersus,
    /// <summary>The cooperative story in a room, where everybody simulates his own objects and tells the others.</summary>
    Tour,
}
