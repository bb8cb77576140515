namespace Strovia.Game.core;

/// <summary>How a fight was lost, by fighter ids. Where the arena itself struck, or somebody fell out of it, the id is empty.</summary>
/// <param name="Victim">The last of the player's fighters who was hurt.</param>
/// <param name="By">Who did it.</param>
/// <param name="Worst">Who has taken most of the team's health.</param>
public sealed record Defeat(string Victim, string By, string Worst)
{
    /// <summary>The same one has knocked out all the others, too.</summary>
    public bool IsWholeTeam { get; init; }
    /// <summary>He did it by bursting when he was beaten, and whether that has taken much of the team's health.</summary>
    public bool IsBlast { get; init; }
    public bool HadBlasts { get; init; }
}
