namespace Strovia.Game.stage;

/// <summary>Moves fighters who touch it to the linked portal. A grabbed fighter follows the one who holds it.</summary>
public sealed class Stage13Portal : Hazard
{
    public Stage13Portal? linkPortal;
    public float rangeX = 1, rangeY = 0.5f;

    private bool launchesFighters;

    public override void OnStart()
    {
        base.OnStart();
        Vec3 exitPos = node.Part("spawnPos").Position;
        spawnPos = new(exitPos.x, exitPos.y);
        launchesFighters = node.Name.EndsWith("bottomM", StringComparison.Ordinal);
    }

    public override void doFrame()
    {
        if (!Exists(linkPortal)) return;
        for (int i = 0; i < fighterList.Count; i++)
        {
            GameObj fighter = fighterList[i];
            Vec3 offset = fighter.Position + Vec3.Up - Position;
            if (fighter.state == ST_GRABBED || Math.Abs(offset.x) >= rangeX || Math.Abs(offset.y) >= rangeY) continue;
            fighter.Position = linkPortal.spawnPos - Vec3.Up;
            fighter.playSound("portal");
            if (linkPortal.launchesFighters) ThrowOut(fighter);
        }
    }

    private static void ThrowOut(GameObj fighter)
    {
        Vec3 exitVel = new(fighter.vel.x > 0 ? 0.12f : fighter.vel.x < 0 ? -0.13f : 0.13f * fighter.Facing, 0.15f, fighter.vel.z);
        if (IsInStateWithoutGravity(fighter)) fighter.setState(ST_DOUBLEJUMP);
        fighter.vel = exitVel;
    }

    /// <summary>Most moves set their own speed and end on the ground: a fighter thrown upwards during one of them would never come down.</summary>
    private static bool IsInStateWithoutGravity(GameObj fighter) =>
        fighter.hp > 0 && fighter.state < AI_BASIC && !fighter.isJump() && !fighter.isHurtState(fighter.state)
            && fighter.state is not (ST_JUMPATK or ST_VICTIMFLY or ST_CANNONBALLFLY);
}
