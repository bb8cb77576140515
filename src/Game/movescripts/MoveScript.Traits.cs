namespace Strovia.Game.movescripts;

/// <summary>What a computer fighter sees in the move of another.</summary>
[Flags]
public enum Trait
{
    None = 0,
    /// <summary>Strikes again and again, for as long as he likes.</summary>
    Rapid = 1,
    /// <summary>Reaches far without a projectile.</summary>
    Far = 2,
    /// <summary>Passes over somebody who crouches.</summary>
    High = 4,
    /// <summary>
    /// To be ducked under or jumped over like a shot. A move on the ground that shoots has this trait by itself, but not a super.
    /// </summary>
    Shot = 8,
    /// <summary>Shoots, and yet nobody takes it for a shot.</summary>
    Sneaky = 16,
    /// <summary>Can't be punished when it misses.</summary>
    Safe = 32,
}

/// <summary>What opponents know of a character before he strikes.</summary>
public abstract partial class MoveScript
{
    private MoveReading? reading;

    /// <summary>Not while this script runs: it is played on nobody when somebody first asks.</summary>
    internal MoveReading Reading => reading ??= new(this);

    /// <summary>Fights best from a distance. Others come close, crouch under his leaps, and strike while he rises.</summary>
    internal virtual bool IsRanged => false;

    /// <summary>The moves of somebody else, in the hands of a summoned one: nobody looks out for them.</summary>
    internal virtual bool IsBorrowed => false;

    /// <summary>What computer fighters see in this move, from its first frame on.</summary>
    /// <param name="openAfter">After this frame he can't take it back any more: a grab or a blow lands.</param>
    protected void Seen(Trait traits = Trait.None, int openAfter = MoveReading.Never)
    {
        if (note != null) (note.Traits, note.OpenAfter) = (traits, openAfter);
    }
}
