namespace Strovia.Game.movescripts;

/// <summary>Has Zambar's moves, but revives some time after being beaten.</summary>
internal sealed class Bloodcage : Zambar
{
    private const int Revives = 1500;

    internal override bool IsBorrowed => true;

    protected override void Die()
    {
        base.Die();
        if (f >= Revives && !Global.Match.IsGameOver) { Framed(true); p.setState(ST_REVIVE); }
    }
}
