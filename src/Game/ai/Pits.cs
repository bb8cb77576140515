namespace Strovia.Game.ai;

/// <summary>Keeps computer fighters out of pits: they stop at the edge, or jump over.</summary>
internal static class Pits
{
    private const float Edge = 0.15f, TakeOff = 0.3f, Step = 0.4f;

    public static bool IsAt(Vec3 place, float above = 0.1f)
    {
        Vec3 from = place + above * Vec3.Up;
        return !GameObj.inWall(from) && Common.getGroundPos(from, 10, place.y + 0.1f).y < -1;       // neither a wall nor a raised deck is a pit
    }

    /// <summary>Stops a fighter at the edge of a pit, walking or in a move: only a jump takes him over. Platforms he may leave.</summary>
    public static void StopAt(Player p)
    {
        float step = p.vel.x;
        if (step != 0 && (IsBarred(p, step) || IsBarred(p, step + MathF.CopySign(Edge, step))) && !IsAt(p.Place, 1)) p.vel.x = 0;
    }

    /// <summary>
    /// Is there a pit at this distance to the right, or a cannon in the way? A pit with a portal doesn't count for fighters whom the
    /// portal brings nearer to their opponent.
    /// </summary>
    /// <param name="jumps">For a jump: then only the landing place matters to the cannon.</param>
    private static bool IsBarred(Player p, float way, bool jumps = false)
    {
        Vec3 there = p.Place + new Vec3(way, 0);
        if (GameObj.getObj("cannon") is Stage17cannon cannon && cannon.IsInWay(p.Place, there, jumps)) return true;
        if (!IsAt(there, 1)) return false;
        return StageGeometry.Current.Marker("portaltop/spawnPos") is not { } exit || !Exists(p.objClosest)
            || Math.Abs(exit.x - p.objClosest.Place.x) > Math.Abs(p.Place.x - p.objClosest.Place.x);
    }

    /// <summary>Is there a pit between the fighter and that place?</summary>
    public static bool Part(Player p, Vec3 there)
    {
        float way = there.x - p.Place.x;
        for (float x = Step; x < Math.Abs(way); x += Step)
            if (IsBarred(p, MathF.CopySign(x, way))) return true;
        return false;
    }

    /// <summary>At the edge of a pit, jumps over it to the opponent, with a double jump if needed, but not after an opponent who falls.</summary>
    public static bool JumpOver(Player p, GameObj foe) =>
        (foe.Place.x - p.Place.x) * p.Facing > TakeOff && !IsAt(foe.Place) && IsBarred(p, TakeOff * p.Facing)
        && (p.Commit(AI_JUMPFWD) || p.Commit(AI_DOUBLEJUMPFWD));

    /// <summary>Would a jump end in a pit?</summary>
    public static bool IsEndOf(Player p, int jump)
    {
        float end = Jumps.End(p, jump) * p.Facing;
        return end != 0 && (IsBarred(p, end, true) || IsBarred(p, end - Edge, true) || IsBarred(p, end + Edge, true));
    }
}
