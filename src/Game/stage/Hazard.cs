namespace Strovia.Game.stage;

/// <summary>
/// A danger of an arena. It takes its time from the game frame, so that each player's machine works it out alone and a frame that is
/// played again brings it back.
/// </summary>
public abstract class Hazard : GameObj
{
    private const int NobodysTeam = 3, HealthOfThings = 999;

    private static readonly string[] sounds = ["hit0", "hit1", "hit2"];

    public override void OnStart()
    {
        ignoreSync = true;
        objectID = node.Name;
        objectMap[objectID] = this;
        if (!objList.Contains(this)) objList.Add(this);
    }

    /// <summary>What it needs to strike with a box, as fighters do.</summary>
    protected void TakeHitBox()
    {
        scale = 1;
        hitBox[0] = node.Part<HitBox>("hitBox");
        teamID = NobodysTeam;
        damage = 20;
        baseDamage = 10;
        fallDamage = 100;
        hp = maxHP = HealthOfThings;
        hurtImpact = new(0.1f, 0.1f);
    }

    /// <summary>False for those who are held or blown up, and for some frames after the last strike or fall.</summary>
    protected static bool CanStrike(GameObj f, int framesOfRest)
    {
        int since = Global.gameFrame - f.hurtFrame;         // below 0 it is a stamp of the last round
        return Exists(f) && f.state is not (ST_GRABBED or ST_DIEEXPLODE) && (since > framesOfRest || since < 0);
    }

    /// <summary>Puts a fighter to a place, from where he flies off, away from the side he faces.</summary>
    protected void Strike(GameObj f, float x, bool facesLeft, int invincible, bool isMilderInVersus = true)
    {
        const float loss = 10, humansLoss = 20;
        f.Place = new(x, f.Place.y, f.Place.z);
        f.Face(!facesLeft);
        f.node.Euler = default;
        f.deductHP(f.isAI || (isMilderInVersus && Global.isPVP) ? loss : humansLoss);
        f.setState(f.hp <= 0 ? ST_DIEFLY : ST_FALL);
        f.hurtVel = new(0.15f, 0.15f);
        f.hurtFrame = Global.gameFrame;
        f.invFrame = Global.gameFrame + invincible;
        if (f.ownerIDSelf()) f.sendAction();
        f.playSound(sounds[Common.Rnd(sounds.Length)]);
        Outside.View.Hit(null, f, f.Place + Vec3.Up);
    }
}
