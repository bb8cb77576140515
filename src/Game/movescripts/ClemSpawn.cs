namespace Strovia.Game.movescripts;

/// <summary>Whom Clementine calls. He fights as Zambar does.</summary>
internal sealed class ClemSpawn : Zambar
{
    internal override bool IsBorrowed => true;
    internal override CalledStrength? StrengthOf(Player me) => new(0.3f, 0.6f, DuelHealth: 8, DuelDamage: 5);
}
