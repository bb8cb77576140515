namespace Strovia.Game.stage;

/// <summary>The ropes and the floor of the wrestling ring shake when a fighter lands hard.</summary>
public sealed class Stage1Ring : Component
{
    private const float MinRopesX = 3;

    private Wobble leftRopes = null!, rightRopes = null!, backRopes = null!, ringFloor = null!;

    public override void OnStart()
    {
        leftRopes = GetWobble("leftRopes");
        rightRopes = GetWobble("rightRopes");
        backRopes = GetWobble("backRopes");
        ringFloor = GetWobble("floorRing");
    }

    private Wobble GetWobble(string name) => node.Part<Wobble>(name);

    public override void OnStep()
    {
        if (Global.gameFrame != GameObj.slamFrame || Global.gameFrame == 0) return;
        if (GameObj.slamPos.x < -MinRopesX) leftRopes.Play();
        if (GameObj.slamPos.x > MinRopesX) rightRopes.Play();
        backRopes.Play();
        ringFloor.Play();
    }
}
