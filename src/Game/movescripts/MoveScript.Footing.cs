namespace Strovia.Game.movescripts;

/// <summary>Where a move takes a fighter, for those who want to know it before.</summary>
public abstract partial class MoveScript
{
    private const int LongestMove = 200;
    private const float Stride = 0.4f;

    /// <summary>
    /// How far ahead a move needs ground, every few steps, and last where it ends. Empty when he stays where he is, or steers it himself.
    /// The move is played on nobody, and so high that no arena is near: the answer is the same at any time.
    /// </summary>
    /// <param name="from">Where it begins: ahead and above the place at which he left the ground.</param>
    internal float[] Footing(Player of, int move, Vec2 from = default)
    {
        const float outOfReach = 1000;
        Player nobody = MoveChart.Nobody(of.info.name);
        (nobody.teamID, nobody.state, nobody.Place) = (of.teamID, move, new(0, outOfReach));
        bool before = FrameData.updateOnly;
        FrameData.updateOnly = true;
        float[] footing = Follow(nobody, from);
        FrameData.updateOnly = before;
        return footing;
    }

    private float[] Follow(Player nobody, Vec2 place)
    {
        var moveNote = new MoveNote();
        List<float> footing = [];
        float last = 0, weight = nobody.state switch { ST_ATTACK => -0.01f, ST_LOWATTACK => -0.003f, _ => 0 };
        for (nobody.stateFrame = 1; nobody.stateFrame <= LongestMove; nobody.stateFrame++)
        {
            place = new(place.x + nobody.vel.x, Math.Max(0, place.y + nobody.vel.y));
            if (place.y > 0) nobody.vel.y += weight;
            Play(nobody, moveNote);
            if (nobody.steer.x != 0) return [];
            bool stands = place.y == 0 && nobody.vel.y <= 0;
            if (stands && nobody.stateFrame > moveNote.Frames) break;
            if (!stands || nobody.vel.y + weight == 0 || Math.Abs(place.x - last) < Stride) continue;
            footing.Add(last = place.x);                    // what presses him down would let him fall
        }
        if (Math.Abs(place.x) >= Stride || footing.Count > 0) footing.Add(place.x);
        return [.. footing];
    }
}
