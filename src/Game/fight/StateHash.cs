namespace Strovia.Game.fight;

/// <summary>A number over everything that a later game frame reads. Two fights are the same as long as their hashes are.</summary>
public static class StateHash
{
    public static ulong Now() => FightImage.Take().Hash();
}
