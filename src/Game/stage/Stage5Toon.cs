namespace Strovia.Game.stage;

/// <summary>A cartoon ship that now and then sweeps across the highest platform, each time with another crew.</summary>
public sealed class Stage5Toon : Hazard
{
    private const int Cycle = 2400, Start = 1155, Flight = 145, BoxFrames = 300, HitInterval = 50;
    /// <summary>Frames for which it is visible before and after its flight.</summary>
    private const int MarginFrames = 60;

    internal static readonly string[] Crews = ["Fish", "Carrot", "Sock", "Egg", "Cactus"];

    public Vec3 startPos = new(9.6f, 6.3f), endPos = new(-12.4f, 4.07f);

    public override void OnStart()
    {
        base.OnStart();
        InitHitBox();
        vel = (endPos - startPos) / Flight;
    }

    public override void doFrame()
    {
        stateFrame = Global.gameFrame;
        int cycleFrame = Global.gameFrame % Cycle;
        if (stateFrame % HitInterval == 0) hurtList.Clear();
        if (cycleFrame == Start) FrameData.setHitBox(this, 0, 0, 1, 2, BoxFrames);
        if (cycleFrame is >= Start and <= Start + Flight) Position = startPos + vel * (cycleFrame - Start);
        FrameData.doAnimLoop(this, "anim", Cycle);
        Show(cycleFrame);
    }

    private void Show(int cycleFrame)
    {
        if (node.Find("charToon") is not { } ship) return;
        ship.Active = cycleFrame is > Start - MarginFrames and < Start + Flight + MarginFrames;
        if (!ship.Active) return;
        ship.Position = startPos + vel * (cycleFrame - Start);
        IReadOnlyList<Node> crews = ship.Part("toon").Children;
        Node aboard = crews[Global.gameFrame / Cycle % crews.Count];
        if (aboard.Active) return;
        foreach (Node crew in crews) crew.Active = crew == aboard;
    }
}
