namespace Strovia.Game.fight;

/// <summary>Hash (checksum) of everything that a later game frame reads. If those of two machines differ, the fights are out of sync (desync).</summary>
public static class StateHash
{
    public static ulong Now() => FightImage.Take().Hash();
}
