namespace Strovia.Game.stage;

/// <summary>
/// A hazard of an arena. Its clock is the game frame, so it is deterministic: every machine computes the same, also when frames are simulated again
/// after a rollback.
/// </summary>
public abstract class Hazard : GameObj
{
    private const int NeutralTeam = 3, HazardHP = 999;

    private static readonly string[] hitSounds = ["hit0", "hit1", "hit2"];

    public override void OnStart()
    {
        ignoreSync = true;
        objectID = node.Name;
        objectMap[objectID] = this;
        if (!objList.Contains(this)) objList.Add(this);
    }

    /// <summary>Gives it a hit box and the values for damage, as fighters have.</summary>
    protected void SetUpAttack()
    {
        scale = 1;
        hitBox[0] = node.Part<HitBox>("hitBox");
        teamID = NeutralTeam;
        damage = 20;
        baseDamage = 10;
        fallDamage = 100;
        hp = maxHP = HazardHP;
        hurtImpact = new(0.1f, 0.1f);
    }

    /// <summary>Whether the hazard may hit a fighter: not while it is held or blown up, nor for some frames after its last hit or fall.</summary>
    protected static bool CanStrike(GameObj fighter, int cooldown)
    {
        int framesSinceHit = Global.gameFrame - fighter.hurtFrame; // below 0 the last hit was in the previous round
        return Exists(fighter) && fighter.state is not (ST_GRABBED or ST_DIEEXPLODE) && (framesSinceHit > cooldown || framesSinceHit < 0);
    }

    /// <summary>Moves a fighter to a place and knocks it back from there, away from the side it faces.</summary>
    protected void Strike(GameObj victim, float victimX, bool isFacingLeft, int invincibleFrames, bool isMilderInVersus = true)
    {
        const float hpLoss = 10, humanHPLoss = 20;
        victim.Position = new(victimX, victim.Position.y, victim.Position.z);
        victim.SetFacingRight(!isFacingLeft);
        victim.node.Euler = default;
        victim.deductHP(victim.isAI || (isMilderInVersus && Global.isPVP) ? hpLoss : humanHPLoss);
        victim.setState(victim.hp <= 0 ? ST_DIEFLY : ST_FALL);
        victim.hurtVel = new(0.15f, 0.15f);
        victim.hurtFrame = Global.gameFrame;
        victim.invFrame = Global.gameFrame + invincibleFrames;
        if (victim.ownerIDSelf()) victim.sendAction();
        victim.playSound(hitSounds[Common.Rnd(hitSounds.Length)]);
        FightServices.View.ShowHit(null, victim, victim.Position + Vec3.Up);
    }
}
