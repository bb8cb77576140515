namespace Strovia.Game.stage;

/// <summary>The ropes and the floor of the wrestling ring shake when a fighter lands hard.</summary>
public sealed class Stage1Ring : Component
{
    private const float NearRopes = 3;

    private Wobble left = null!, right = null!, back = null!, floor = null!;

    public override void OnStart()
    {
        left = Part("leftRopes");
        right = Part("rightRopes");
        back = Part("backRopes");
        floor = Part("floorRing");
    }

    private Wobble Part(string name) => node.Part<Wobble>(name);

    public override void OnStep()
    {
        if (Global.gameFrame != GameObj.slamFrame || Global.gameFrame == 0) return;
        if (GameObj.slamPos.x < -NearRopes) left.Play();
        if (GameObj.slamPos.x > NearRopes) right.Play();
        back.Play();
        floor.Play();
    }
}
