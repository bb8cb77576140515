namespace Strovia.Game.ai;

/// <summary>
/// A computer fighter between two moves: he walks to a place near his opponent, and at intervals he looks round and decides. What he
/// decides is a ladder: a brain's file lists its rungs in order, and the first that fits starts a move. All brains share the rungs of
/// <c>Brain.Rungs.cs</c>, whose numbers are those of the basic brain; a brain names only what it does in another way. Rungs that many
/// ladders have in a row are one line there, with a name from <c>Brain.Stretches.cs</c>.
/// </summary>
/// <remarks>
/// Offline all draws of a fighter in one game frame are the same number. So the roll of a decision is never above the share of
/// moments in which he is awake, and rungs for high rolls belong to good fighters.
/// </remarks>
public abstract partial class Brain
{
    private const int Patience = 500, Stranded = 40;
    protected const float MiddleOfArena = 6.5f;

    /// <summary>The fighter who is deciding, his record, and his opponent.</summary>
    protected Player me { get; private set; } = null!;
    protected CharInfo info => me.info;
    protected GameObj foe { get; private set; } = null!;

    /// <summary>The rungs in order. Its value says whether one of them has ended the decision.</summary>
    protected abstract bool Decide();

    // ---- What else a brain may do in its own way ----

    /// <summary>Runs on his first frame after a move; true when he has begun another one.</summary>
    protected virtual bool Open() => false;

    /// <summary>After he has found his footing; true when that ended his frame.</summary>
    protected virtual bool Interrupt() => false;

    /// <summary>Is this one of the frames on which he looks for a place to go to?</summary>
    protected bool ChoosesPlaceNow => me.stateFrame % 20 == 1 && Exists(foe);

    /// <summary>How far from his opponent he wants to stand.</summary>
    /// <param name="gap">Difference in height between the grounds of both.</param>
    protected virtual float Distance(float gap) => gap > 1.5f ? 1 + Common.Rnd(4, me) : 2 + Common.Rnd(3, me);

    /// <summary>How much nearer fighters go who usually fight from afar.</summary>
    protected virtual float RangedStep => 1;

    /// <summary>Somewhere he never goes.</summary>
    protected virtual bool IsBadPlace(Vec3 place) => Pits.IsAt(place);

    /// <summary>How far from the middle he waits for his opponent.</summary>
    protected virtual float Territory => float.PositiveInfinity;

    /// <summary>His pace as a share of his walking speed.</summary>
    protected virtual float Pace(bool backward) => me.aiDuck ? 0.6f : backward ? 0.8f : 1;

    /// <summary>Length of his steps in the picture, in game frames.</summary>
    protected virtual float CrawlStride => 0.4f;
    protected virtual float WalkStride => 1;

    // ---- One game frame ----

    public void Step(Player p)
    {
        me = p;
        FaceOpponent();
        if (me.stateFrame == 1)
        {
            me.damage = 0;
            if (Open()) return;
        }
        if (me.stateFrame % 100 == 1 && me.ownerIDSelf()) me.sendAction();
        if (me.prevState is ST_BLOCK or ST_BLOCKWEAK && me.stateFrame <= 9) me.aiDuck = true;
        if (me.aiDuck) Footwork.PoseSteps(me, "crawl", CrawlStride);
        else Footwork.PoseWalk(me, WalkStride);
        if (!me.StandOnGround() || me.IsLessonOn || Interrupt()) return;
        if (ChoosesPlaceNow) ChoosePlace();
        Walk();
        if (!Exists(foe) || me.stateFrame % me.getAIInterval() != 1 || !me.ownerIDSelf() || Common.Rnd(100, me) >= me.aiReactionRatio() * 100) return;
        if (Pits.JumpOver(me, foe) || ComeDown() || ComeUp()) return;
        Look();
        Decide();
    }

    protected void FaceOpponent()
    {
        foe = (me.objClosest = me.getClosestPlrForAI())!;      // without one nobody decides anything
        if (me.autoFace) me.doAutoFace();
        me.node.Euler = default;
    }

    private void ChoosePlace()
    {
        Vec3 there = foe.getSyncPos();
        me.tempVec = there - Ahead(Distance(Math.Abs(foe.groundPos.y - me.groundPos.y)));
        if (me.isRanged()) me.tempVec.x += RangedStep * me.Facing;
        else if (foe.isRanged() && Math.Abs(me.tempVec.x - there.x) < 2.6f) me.tempVec.x = there.x + me.Facing;
        for (int i = 0; i < 10; i++)
            if (Math.Abs(me.tempVec.x) > Territory || IsBadPlace(me.tempVec)) me.tempVec = me.Place + Ahead(Common.Rnd(10f, me, i) - 5);
        if (Pits.Part(me, foe.Place)) me.tempVec = there;   // as far as the edge
        else if (IsBelow) me.tempVec = AtHim();
        // whoever has no room behind him stays close, and whoever stands on a deck comes down from it
        else if ((IsImpatient || Pits.Part(me, me.tempVec)) && !IsBadPlace(there)) me.tempVec = IsAbove ? AtHim() : there - Ahead(1);
    }

    /// <summary>He has hit nobody for ten seconds: now he goes straight to his opponent.</summary>
    private bool IsImpatient => Global.gameFrame > me.attackFrame + Patience;

    private bool IsAbove => me.groundPos.y > foe.groundPos.y + 1;

    private bool ComeDown() => IsImpatient && IsAbove && me.canDropAI() && Start(ST_DROPTHRU);

    /// <summary>His opponent stands on something above him, and there is nothing that he can do about it from here.</summary>
    private bool IsBelow => foe.groundPos.y > me.groundPos.y + 1 && (IsImpatient || me.stateFrame > Stranded);

    /// <summary>Jumps up through a platform, or onto a deck.</summary>
    private bool ComeUp() => IsBelow
        && (IsHisGround(me.Place.x) ? Start(AI_DOUBLEJUMPNEUTRAL) : GameObj.inWall(me.Place + Ahead(0.5f) + 0.5f * Vec3.Up) && Start(AI_JUMPFWD));

    /// <summary>Is the ground that carries his opponent there too?</summary>
    private bool IsHisGround(float x) => Math.Abs(Common.getGroundPos(new(x, foe.groundPos.y + 0.5f), 1).y - foe.groundPos.y) < 0.1f;

    /// <summary>Right above or below his opponent, or a step further in when that one stands at an edge.</summary>
    private Vec3 AtHim()
    {
        Vec3 there = foe.groundPos;
        foreach (float step in (ReadOnlySpan<float>)[0.5f, -0.5f])
            if (!IsHisGround(there.x + step)) there.x -= step;
        return there;
    }

    protected Vec3 Ahead(float way) => way * me.GetFwdDir();

    /// <summary>Whoever is struck into a pit comes back somewhere else: following him to the edge would only be a trembling there.</summary>
    private bool FoeFalls => Exists(foe) && foe.isHurtState(foe.state) && Pits.IsAt(foe.Place);

    private void Walk()
    {
        float direction = FoeFalls ? 0 : Footwork.SpeedTo(me, 1, info.walkSpeed);
        me.vel.x = direction * info.walkSpeed * Pace(direction == -me.Facing);
        Pits.StopAt(me);
        if (me.stateFrame > 1) me.doMove();
    }
}
