namespace Strovia.Game.fight;

/// <summary>Hash of everything that a later game frame reads. Two fights are in sync as long as their hashes are equal.</summary>
public static class StateHash
{
    public static ulong Now() => FightImage.Take().Hash();
}
