namespace Strovia.Game.ui;

/// <summary>
/// Advice for somebody who has just lost or waits for others: the tips one after the other, the simplest first. Where one of them would
/// have won the fight, every second loss brings that one.
/// </summary>
public sealed class Advice : Component
{
    private const int Tips = 40;
    private const float ReadingSeconds = 9;

    /// <summary>What would help this player, rather than one of the tips for all.</summary>
    public string? OwnTip;

    private bool isAfterLoss;
    private float shownFor;

    /// <param name="isAfterLoss">One tip that fits the lost fight; otherwise they change while he waits.</param>
    public static void Build(Kit screen, float x, float y, float width, float height, bool isAfterLoss)
    {
        Kit panel = screen.Panel("advice", x, y, width, height, radius: 14, line: 4, drop: 6);
        panel.Icon("icon", "star", x + 34, y + height / 2, 17, Tones.Yellow);
        panel.TextBox("txtTip", x + 62, y + 8, width - 80, height - 16, 20, Align.Left, text: "");
        panel.Node.Add(new Advice { isAfterLoss = isAfterLoss });
    }

    public override void OnStart() => ShowNext();

    public override void OnFrame()
    {
        shownFor += World.FrameSeconds;
        if (!isAfterLoss && shownFor > ReadingSeconds) ShowNext();
    }

    public void ShowNext()
    {
        shownFor = 0;
        int? fitting = isAfterLoss && Global.My.losses % 2 == 0 ? OfTheLostFight(Global.currentStageInfo) : null;
        node.SetText("txtTip", OwnTip ?? Kit.Say($"tip{fitting ?? Global.Device.tipsRead++ % Tips + 1}", Kit.Number(Prices.ResetCoins)));
    }

    private static int? OfTheLostFight(StageInfo stage) => stage.mapID switch
    {
        4 => 33,                                            // the subway, the car park and the portals hit on their own account
        9 => 34,
        13 => 35,
        _ => stage.enemyList.Select(TipAgainst).FirstOrDefault(tip => tip != null),
    };

    private static int? TipAgainst(string fighter) =>
        CharInfo.BaseName(fighter) switch { "Clementine" => 36, "Steve" => 37, "Jennifer" => 38, "Charlotte" => 40, _ => null };
}
