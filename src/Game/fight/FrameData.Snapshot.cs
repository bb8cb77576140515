using System.Globalization;

namespace Strovia.Game.fight;

/// <summary>What a fight object and its match were like in one frame of a cooperative round. Nothing is ever made of it but a text.</summary>
public partial class FrameData
{
    public GameObj obj;
    public int gameFrame;

    // The match.
    public int superPause, gameState, gameStateFrame, commonRndID, tvCount, stageID;
    public int[] pvpSpawnNo = new int[3];

    // The object.
    public Vec3 pos, rot, scale, vel, hurtImpact, steer, hurtVel, tempVec;
    public float gravY, hp, damage, animRatio, animSpeed, chargeX, chargeY, chargeS, comboDmg;
    public int state, stateFrame, shakeDelay, shakeFrame, invFrame, landFrame, comboCount, fallPoint, attackFrame, hurtFrame, prevState, spawnFrame, teamID;
    public int cancelFrame, armor, rndID, hitFireballMode, autoState, blockGrabFrame, techGrabFrame, endFrame;
    public string grabAnim = "", reboundName, targetID = "", grabbedID = "", attackID, prefabName, name;
    public List<string> hurtList = [];
    public Vec3[] hitPos = new Vec3[2], hitScale = new Vec3[2];
    public int[] hitboxFrame = new int[2];
    public bool aiDuck;

    public FrameData() { }

    private FrameData(GameObj p, int frame)
    {
        (obj, gameFrame) = (p, frame);
        (superPause, gameState, gameStateFrame) = (GameObj.superPauseAllFrame, Global.Match.state, Global.Match.stateFrame);
        (commonRndID, tvCount, stageID) = (Common.rndID, Global.Match.tvCount, Global.stageID);
        Global.Match.pvpSpawnNo.CopyTo(pvpSpawnNo, 0);

        (pos, rot, scale, vel) = (p.node.Position, p.node.Euler, p.node.LocalScale, p.vel);
        (hurtImpact, steer, hurtVel, tempVec) = (p.hurtImpact, p.steer, p.hurtVel, p.tempVec);
        (gravY, hp, damage, animRatio, animSpeed) = (p.gravY, p.hp, p.damage, p.animRatio, p.animSpeed);
        (chargeX, chargeY, chargeS, comboDmg) = (p.chargeX, p.chargeY, p.chargeS, p.comboDmg);
        (state, stateFrame, shakeDelay, shakeFrame, invFrame, landFrame) = (p.state, p.stateFrame, p.shakeDelay, p.shakeFrame, p.invFrame, p.landFrame);
        (comboCount, attackFrame, hurtFrame, prevState, spawnFrame, teamID) = (p.comboCount, p.attackFrame, p.hurtFrame, p.prevState, p.spawnFrame, p.teamID);
        (cancelFrame, armor, rndID, hitFireballMode, autoState) = (p.cancelFrame, p.armor, p.rndID, p.hitFireballMode, p.autoState);
        (blockGrabFrame, techGrabFrame, endFrame, aiDuck) = (p.blockGrabFrame, p.techGrabFrame, p.endFrame, p.aiDuck);
        (grabAnim, reboundName, prefabName, name) = (p.grabAnim, p.reboundName, p.prefabName, p.node.Name);
        (targetID, grabbedID, attackID) = (GameObj.getObjID(p.targetObj), GameObj.getObjID(p.objGrabbed), GameObj.getObjID(p.objAttacker));
        hurtList.AddRange(p.hurtList);
        if (p.hitBox[0] is not { } box) return;
        (hitPos[0], hitScale[0], hitboxFrame[0]) = (new(box.x, box.y), box.w > 0 ? new(box.w, box.h) : default, box.endFrame);
    }

    /// <summary>Eight numbers about the match.</summary>
    private string Header() => string.Create(CultureInfo.InvariantCulture,
        $"{superPause} {gameState} {gameStateFrame} {pvpSpawnNo[1]} {pvpSpawnNo[2]} {commonRndID} {tvCount} {stageID} ");

    /// <summary>52 values with semicolons between them.</summary>
    private string Fields()
    {
        object[] values =
        [
            obj.objectID, pos, rot, scale, vel, hurtImpact, steer, hurtVel, tempVec, gravY, hp, damage, animRatio,
            animSpeed, chargeX, chargeY, chargeS, comboDmg, state, stateFrame, shakeDelay, shakeFrame, invFrame, landFrame, comboCount, fallPoint,
            attackFrame, hurtFrame, prevState, spawnFrame, teamID, cancelFrame, armor, rndID, hitFireballMode, autoState, blockGrabFrame, techGrabFrame,
            endFrame,
            grabAnim, reboundName, targetID, grabbedID, attackID, prefabName, name, hurtList.ElementAtOrDefault(0), hurtList.ElementAtOrDefault(1),
            hitPos[0], hitScale[0], hitboxFrame[0], aiDuck,
        ];
        return string.Join(';', values.Select(static value => value switch
        {
            Vec3 v => Common.vec3Str(v),
            float f => f.ToString("G7", CultureInfo.InvariantCulture),
            _ => Convert.ToString(value, CultureInfo.InvariantCulture),
        }));
    }
}
