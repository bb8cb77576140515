namespace Strovia.Game.stage;

/// <summary>What a fighter suffers shows around him: a block of ice, sparks, flames. Where he vanishes there is a flash.</summary>
public sealed class Afflictions : Component
{
    private const int IceSteps = 300, BreakingSteps = 8;
    private const float Jump = 1;

    private GameObj fighter;
    private string shown;
    private Node effect;
    private Vec3 place;

    public override void OnStart()
    {
        fighter = GameObj.fighterList.Find(f => f.objVisual == node);
        place = node.Position;
    }

    public override void OnStep()
    {
        if (!Exists(fighter)) return;
        string wanted = Affliction();
        if (wanted != shown) Change(wanted);
        if (Exists(effect)) effect.Position = node.Position;
        if (fighter.animName == "teleport" && Vec3.Distance(node.Position, place) > Jump) FlashTwice();
        place = node.Position;
    }

    public override void OnDisable()
    {
        Destroy(effect);
        shown = null;
    }

    private string Affliction() =>
        fighter.state == GameObj.ST_HURTICE ? "lookIce"
        : fighter.state == GameObj.ST_HURTELECTRIC ? "lookShock"
        : Get<Figure>().Look == Global.materialCrit[1] ? "lookBurn" : null;

    private void Change(string wanted)
    {
        if (shown == "lookIce" && Exists(effect)) BreakIce();
        Destroy(effect);
        shown = wanted;
        effect = wanted == null ? null : Instantiate(wanted, Global.RootRoom(), node.Position);
    }

    private void BreakIce()
    {
        Node pieces = Instantiate("lookIce", Global.RootRoom(), effect.Position);
        pieces.Get<Animator>().Time = 1 - BreakingSteps / (float)IceSteps;
        pieces.Add(new SelfDestructor { sec = BreakingSteps * StepSeconds });
    }

    private void FlashTwice()
    {
        Instantiate("lookTeleport", Global.RootRoom(), place);
        Instantiate("lookTeleport", Global.RootRoom(), node.Position);
    }
}
