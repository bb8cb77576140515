using Strovia.Game;

namespace Strovia.Tests.fight;

/// <summary>Flat ground and bare fighters: without record, items, moves and match, except for what a test gives them.</summary>
internal static class BareArena
{
    public const int StartFrame = 200;

    public static void Reset()
    {
        World.Reset();
        GameTemplates.Register();
        Global.Match = new() { state = uiFrameManager.ST_GAME, gameFrame = StartFrame };
        FightServices.App = new match.RecordingServices();
        Global.rootRoom = World.Add(new Node("stage1"));
        var geometry = new StageGeometry();
        geometry.AddSolid("floor", -50, -2, 50, 0);
        StageGeometry.Current = geometry;
    }

    /// <summary>A fighter who stands and faces the middle, with a hurt box 1 wide and 2 high.</summary>
    public static Player AddFighter(string id, int team, float x)
    {
        Player fighter = Add(new Player(), id, team, x);
        fighter.ctrl = fighter.node.Add<HolCtrl>();
        fighter.info = new CharInfo { type = 7, chargeSpeedS = 0.001f };
        fighter.sounds = new("charSteve", "Steve");
        fighter.state = GameObj.ST_STAND;
        (fighter.hurtState, fighter.fallState, fighter.dieState, fighter.blockState) = (GameObj.ST_HURT, GameObj.ST_FALL, GameObj.ST_DIE, GameObj.ST_BLOCK);
        GameObj.fighterList.Add(fighter);
        return fighter;
    }

    public static T Add<T>(T obj, string id, int team, float x) where T : GameObj
    {
        var node = new Node("char" + id) { LocalPosition = new(x, 0, 0) };
        node.Add(obj);
        obj.hitBox[0] = new Node("hitBox", node).Add<HitBox>();
        obj.hitBox[1] = new Node("hitBox2", node).Add<HitBox>();
        obj.hurtBox[0] = new Node("hurtBox", node).Add<HurtBox>();
        obj.hurtBox[1] = new Node("hurtBox2", node).Add<HurtBox>();
        World.Add(node, Global.rootRoom);
        (obj.objectID, obj.teamID, obj.scale, obj.stateFrame) = (id, team, 1, 10);
        (obj.hp, obj.maxHP, obj.baseDamage, obj.magicDamage, obj.damage, obj.shakeDelay) = (100, 100, 10, 20, 10, 8);
        obj.SetFacingRight(x <= 0);
        FrameData.setHurtBox(obj, 0, 1, 1, 2);
        GameObj.objectMap[id] = obj;
        GameObj.objList.Add(obj);
        return obj;
    }

    /// <summary>Puts the fighter into a move that reaches everybody near.</summary>
    public static void StartAttack(this GameObj attacker, int state = GameObj.ST_ATTACK)
    {
        attacker.state = state;
        FrameData.setHitBox(attacker, 0, 1, 6, 2, 1);
    }

    /// <summary>The part of a game frame that resolves hits.</summary>
    public static void ResolveHits()
    {
        HurtBox.doFramesAll();
        HitBox.doFramesAll();
    }
}
