namespace Strovia.Game.movescripts;

/// <summary>He fights as Zambar does, but doesn't stay down.</summary>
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
