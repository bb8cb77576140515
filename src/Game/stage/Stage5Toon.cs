namespace Strovia.Game.stage;

/// <summary>A cartoon ship that now and then sweeps across the highest platform, each time with another crew.</summary>
public sealed class Stage5Toon : Hazard
{
    private const int CycleFrames = 2400, FlightStartFrame = 1155, FlightFrames = 145, HitBoxFrames = 300, HitInterval = 50;
    /// <summary>Frames for which it is visible before and after its flight.</summary>
    private const int MarginFrames = 60;

    internal static readonly string[] CrewNames = ["Fish", "Carrot", "Sock", "Egg", "Cactus"];

    public Vec3 startPos = new(9.6f, 6.3f), endPos = new(-12.4f, 4.07f);

    public override void OnStart()
    {
        base.OnStart();
        SetUpAttack();
        vel = (endPos - startPos) / FlightFrames;
    }

    public override void doFrame()
    {
        stateFrame = Global.gameFrame;
        int cycleFrame = Global.gameFrame % CycleFrames;
        if (stateFrame % HitInterval == 0) hurtList.Clear();
        if (cycleFrame == FlightStartFrame) FrameData.setHitBox(this, 0, 0, 1, 2, HitBoxFrames);
        if (cycleFrame is >= FlightStartFrame and <= FlightStartFrame + FlightFrames) Position = startPos + vel * (cycleFrame - FlightStartFrame);
        FrameData.doAnimLoop(this, "anim", CycleFrames);
        ShowShip(cycleFrame);
    }

    private void ShowShip(int cycleFrame)
    {
        if (node.Find("charToon") is not { } ship) return;
        ship.Active = cycleFrame is > FlightStartFrame - MarginFrames and < FlightStartFrame + FlightFrames + MarginFrames;
        if (!ship.Active) return;
        ship.Position = startPos + vel * (cycleFrame - FlightStartFrame);
        IReadOnlyList<Node> crews = ship.Part("toon").Children;
        Node currentCrew = crews[Global.gameFrame / CycleFrames % crews.Count];
        if (currentCrew.Active) return;
        foreach (Node crew in crews) crew.Active = crew == currentCrew;
    }
}
