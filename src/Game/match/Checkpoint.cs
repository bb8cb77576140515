namespace Strovia.Game.match;

/// <summary>A moment of a versus match that it can go back to.</summary>
public sealed class Checkpoint
{
    /// <summary>What the host tells the others of it.</summary>
    public GameState record;

    /// <summary>All of it, while it is young and this machine's own.</summary>
    internal FightImage? image;
}
