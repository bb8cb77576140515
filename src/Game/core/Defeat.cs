namespace Strovia.Game.core;

/// <summary>How a fight was lost, by fighter ids. Where the arena itself struck, or somebody fell out of it, the id is empty.</summary>
/// <param name="Victim">The last of the player's fighters who was hurt.</param>
/// <param name="By">Who did it.</param>
/// <param name="Worst">Who has taken most of the team's health.</param>
public sealed record Defeat(string Victim, string By, string Worst)
{
    /// <summary>The same one has knocked out all the others, too.</summary>
    public bool IsWholeTeam { get; init; }
    /// <summary>What knocked the last one out, and what has taken most of the team's health.</summary>
    public Harm Last { get; init; }
    public Harm Mostly { get; init; }
}

/// <summary>How somebody loses health. Machines burst when they are beaten.</summary>
public enum Harm { Blow, Grab, Missile, Blast }
