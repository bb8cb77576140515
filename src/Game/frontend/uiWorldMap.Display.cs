namespace Strovia.Game.frontend;

public sealed partial class uiWorldMap
{
    private static readonly Rgba orange = Rgba.Hex("#FF8A1F");
    private static readonly string[] heads = ["charHead", "charHead2", "charHead3", "charHead4"];

    private Node Floor(int number) => Part("tower/floor" + number);

    private Node Button(int stage) =>
        Floor((stage - 1) / StagesPerFloor + 1)?.Find($"btnStages/btnStage{(stage - 1) % StagesPerFloor + 1}");

    public void UpdateDisplay()
    {
        for (int number = 1; number <= maxFloor; number++) ShowFloor(Floor(number), number);
        UpdateDisplayStage();
    }

    /// <summary>The gem hangs there until the boss of the floor is beaten.</summary>
    private static void ShowFloor(Node floor, int number)
    {
        bool isOpen = StagesPerFloor * (number - 1) < Unlocked;
        floor.Find("gem").Active = StagesPerFloor * number >= Unlocked;
        floor.Find("wall").Get<Image>().Sprite = StoryTower.Wall(number, isOpen);
        floor.Find("txtFloorTag").Get<Skin>().Color = isOpen ? StoryTower.ColourOf(number) : Tones.Off;
        for (int i = 1; i <= StagesPerFloor; i++)
        {
            int stage = StagesPerFloor * (number - 1) + i;
            Node button = floor.Find("btnStages/btnStage" + i);
            button.Get<Button>().Interactable = stage <= Unlocked;
            button.Find("done").Active = stage < Unlocked;
        }
    }

    public void UpdateDisplayStage()
    {
        StageInfo stage = Global.currentStageInfo = new StageInfo(selectedStageID);
        for (int s = 1; s <= maxFloor * StagesPerFloor; s++) ShowChosen(Button(s), s);
        Part("mapThumb").Get<Image>().Sprite = Common.loadSlicedSprite("thumbStage" + stage.mapID, "mapThumbnails");
        Node screen = Part("");
        screen.SetText("txtStage", Kit.Say("uiWorldMap/txtStage", selectedStageID));
        string rule = TextDB.GetStageRule(stage, selectedStageID);
        screen.SetText("txtStageName", TextDB.GetMapName(stage.mapID));
        screen.SetText("txtStageRule", string.IsNullOrEmpty(stage.bossName) ? rule : stage.bossName);
        screen.SetText("txtRule", rule);
        for (int i = 0; i < heads.Length; i++) ShowOpponent(Part(heads[i]), stage.enemyList.ElementAtOrDefault(i));
        foreach (string beside in (string[])["btnGo", "btnBack"]) Part(beside).Get<Button>().Right = Button(selectedStageID);
    }

    private static void ShowChosen(Node button, int stage)
    {
        bool isOpen = stage <= Unlocked, isChosen = stage == selectedStageID, isBoss = stage % StagesPerFloor == 0;
        button.Get<Skin>().IsChosen = isChosen;
        button.LocalScale = isChosen ? new(ChosenSize, ChosenSize, 1) : Vec3.One;
        button.Find("plate").Get<Skin>().Color = !isOpen ? Tones.Off : isBoss ? Tones.Red : isChosen ? orange : Tones.Yes;
    }

    private static void ShowOpponent(Node head, string id)
    {
        head.Active = id != null;
        if (id == null) return;
        int type = new CharInfo(id, false).type;
        head.Get<Image>().Sprite = getFace(id);
        head.Get<Skin>().Color = Tones.OfType(type);
        Skin badge = head.Find("type").Get<Skin>();
        (badge.Name, badge.Color, badge.node.Active) = (Tones.TypeNames[type], Tones.OfType(type), type > 0);
    }

    // ---- The player's head ----

    private void ShowCaptain()
    {
        if (Global.teamListStory.Count > 0) Part("uiStageCursor/head").Get<Image>().Sprite = getFace(Global.teamListStory[0]);
    }

    /// <summary>The hand points at the stage that the player stands on, and stays there while he reads the panel.</summary>
    public override void OnLate()
    {
        const float Hop = 4;
        if (Button(selectedStageID) is not { } chosen) return;
        Node focus = Selection.Current;
        Node at = focus?.Parent is { Name: "btnStages" } ? focus : chosen;
        Part("uiStageCursor").Position = at.Position + new Vec3(0, Hop * Math.Abs(FixedMath.SinDeg((float)(RealSeconds % 1) * 180)));
    }
}
