namespace Strovia.Game.core;

/// <summary>How a fight was lost, by fighter ids. Where the arena itself struck, or somebody fell out of it, the id is empty.</summary>
/// <param name="Victim">The last of the player's fighters who was hurt.</param>
/// <param name="By">Who did it.</param>
/// <param name="Worst">Who has taken most of the team's health.</param>
/// <param name="IsWholeTeam">The same one has knocked out all the others, too.</param>
public sealed record Defeat(string Victim, string By, string Worst, bool IsWholeTeam = false);
