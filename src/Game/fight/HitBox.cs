namespace Strovia.Game.fight;

/// <summary>Where an object hits others.</summary>
public sealed class HitBox : Box
{
    public static readonly List<HitBox> list = [];
    /// <summary>The outlines are drawn.</summary>
    public static bool isShow;

    public GameObj objAttack => Owner;

    public override void init()
    {
        if (!list.Contains(this) && TakeOwner()) list.Add(this);
    }

    public override void OnDestroy() => list.Remove(this);

    /// <summary>
    /// Resolves all hits of a game frame, after everybody has moved. The direction changes from frame to frame, so that nobody is
    /// favoured by his place in the list.
    /// </summary>
    public static void doFramesAll()
    {
        if (Global.rootRoom == null || uiFrameManager.isGameOver()) return;
        bool backwards = Global.gameFrame % 2 != 0;
        int count = list.Count;
        for (int n = 0; n < count; n++)
        {
            int i = backwards ? count - 1 - n : n;
            if (i < list.Count && list[i].IsActive) list[i].doFrame();     // a hit may end an object, and its boxes
        }
    }

    private void doFrame()
    {
        GameObj owner = Owner;
        if (owner.shakeFrame > 0 && endFrame > 0) endFrame++;
        // A move that has just begun doesn't hit yet. Two do: the jump attack carried into the landing, and that of somebody who is
        // being hit himself, so that two who strike at the same time hit each other.
        if (owner.stateFrame == 0 && owner.prevState != GameObj.ST_JUMPATK && !owner.isHurtState(owner.state)) return;
        SnapSize();
        if ((endFrame >= 1 && Global.gameFrame >= endFrame) || (startFrame >= 1 && Global.gameFrame < startFrame))
        {
            Hide();
            return;
        }
        if (!IsActive) return;
        Vec3 middle = Middle;
        Vec2 size = Size;
        for (int i = 0; i < HurtBox.list.Count && Exists(owner); i++)
        {
            HurtBox target = HurtBox.list[i];
            if (target.Overlaps(middle, size, out Vec3 place)) Meet(owner, target, place);
        }
    }

    private static void Meet(GameObj attacker, HurtBox target, Vec3 place)
    {
        GameObj victim = target.Owner;
        if (victim.teamID == attacker.teamID || Global.gameFrame < victim.invFrame || attacker.hurtList.Contains(victim.objectID)) return;
        if (attacker.isGrab() && target != victim.hurtBox[0]) return;
        if (attacker.hitFireballMode == 2 && victim.isFireball) Clash(attacker, victim);
        if (attacker.isFireball && victim.isFireball)
        {
            Clash(attacker, victim);
            return;
        }
        victim.onHurt(attacker, place);
        if (!Exists(attacker)) return;
        attacker.onAttack(victim);
        if (Exists(attacker) && !attacker.isGrab()) attacker.hurtList.Add(victim.objectID);
    }

    private static void Clash(GameObj a, GameObj b)
    {
        if (Exists(a)) a.onFireballHit();
        if (Exists(b)) b.onFireballHit();
    }
}
