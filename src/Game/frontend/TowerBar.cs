namespace Strovia.Game.frontend;

/// <summary>The scroll bar of the story map: a small tower with all floors, and a frame around those in view.</summary>
public sealed class TowerBar(uiWorldMap map) : Component
{
    private const float X = 1246, Foot = 674, Step = 44.5f, ViewHeight = 220, ViewFoot = 682, ViewTop = 104;

    public static void Build(Kit edge, uiWorldMap map)
    {
        Kit bar = edge.Group("towerBar", X - 30, 60, 60, 636);
        bar.Node.Add(new TowerBar(map));
        var area = bar.Node.Add<PointerArea>();
        area.Down += at => Go(bar.Node, map, at);
        area.Drag += (at, _) => Go(bar.Node, map, at);
        bar.Image("body", X - 30, 60, 60, 636, Kit.StudioSheet, "towerBar");
        for (int i = 0; i < uiWorldMap.maxFloor; i++) bar.Place("lamp" + i, X - 9, Foot - 30 - i * Step, 18, 30).Add(new Image { BlocksPointer = false });
        bar.Image("view", X - 30, ViewFoot - ViewHeight - 4, 60, ViewHeight + 8, Kit.StudioSheet, "towerView");
    }

    private static void Go(Node bar, uiWorldMap map, Vec2 at)
    {
        float share = bar.ToLocal(at).y / (ViewFoot - ViewTop - ViewHeight) + .5f;
        map.velY = 0;
        map.targetAnimRatio = Math.Clamp(share, 0, 1);
    }

    public override void OnFrame()
    {
        int unlocked = Global.unlockedStageID[Global.modeID()];
        for (int i = 0; i < uiWorldMap.maxFloor; i++)
        {
            int first = i * uiWorldMap.StagesPerFloor + 1;
            node.Part<Image>("lamp" + i).Color = i == map.selectedFloor ? Tones.Yellow
                : first + uiWorldMap.StagesPerFloor <= unlocked ? Tones.Green : first <= unlocked ? Tones.Coin : Tones.Off;
        }
        float rise = (ViewFoot - ViewTop - ViewHeight) * map.animRatio;
        Rect view = node.Part<Rect>("view");
        view.Position = view.Position with { y = -(ViewFoot - ViewHeight / 2 - 60) + rise };
    }
}
