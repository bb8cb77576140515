namespace Strovia.Game.movescripts;

/// <summary>A throw: its clip, the clip's length, and when and where the victim is released.</summary>
internal sealed record ThrowPath(string Clip, int Frames, Release Release)
{
    /// <summary>The fraction of the clip at which the victim is released.</summary>
    public float End => Math.Min(1, (Release.Frame - 1f) / (Frames - 1));
}

/// <summary>
/// Facts about the moves of a script that must be known before they are used, such as what the AI reacts to. Cached, as they are the same in every
/// match.
/// </summary>
internal sealed class MoveReading
{
    public const int Never = int.MaxValue;

    private readonly (bool IsThere, Trait Traits, int OpenAfter)[] moves = new (bool, Trait, int)[ST_LOOKATENEMY];

    /// <summary>In the order of the script.</summary>
    public readonly ThrowPath[] Throws;

    public MoveReading(MoveScript script)
    {
        Player nobody = MoveChart.Nobody(script.GetType().Name);
        nobody.teamID = 1;                                      // the player's side: opponents of the story have faster forms of some moves
        bool before = FrameData.updateOnly;
        FrameData.updateOnly = true;
        for (int state = 0; state < moves.Length; state++)
        {
            MoveNote? note = MoveChart.Watch(script, nobody, state, "");
            moves[state] = note == null || script.IsBorrowed ? (note != null, Trait.None, Never) : (true, TraitsOf(note, state), note.OpenAfter);
        }
        Throws = [.. ThrowsOf(script, nobody)];
        FrameData.updateOnly = before;
    }

    /// <summary>Whether the script has a move for this state.</summary>
    public bool Has(int state) => moves[state].IsThere;

    public bool Shows(int state, Trait traits) => (uint)state < (uint)moves.Length && (moves[state].Traits & traits) != 0;
    public bool IsOpen(int state, int frame) => (uint)state < (uint)moves.Length && frame > moves[state].OpenAfter;

    private static Trait TraitsOf(MoveNote note, int state)
    {
        bool isPlainMove = state is >= ST_ATTACK and <= ST_SKILLY and not ST_SUPER;
        return isPlainMove && note.Shots.Count > 0 && !note.Traits.HasFlag(Trait.Sneaky) ? note.Traits | Trait.Shot : note.Traits;
    }

    private static IEnumerable<ThrowPath> ThrowsOf(MoveScript script, Player nobody)
    {
        foreach (string clip in MoveChart.Throws)
            if (MoveChart.Watch(script, nobody, ST_GRAB, clip) is { Clip: not null, Release: { } release } note)
                yield return new(note.Clip, note.Frames, release);
    }
}
