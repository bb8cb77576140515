namespace Strovia.Game.match;

/// <summary>
/// One player's line in the strip that shows how well the players of a room hear each other: every half second a "_", or an "n" when
/// his last sign of life is missing or came late. The player's own line is part of the screen, the others are copies of it.
/// </summary>
public sealed class netplayPulse : Component
{
    private const int TickSteps = 25, PulseSteps = 10, LateFrames = 12, LongestText = 200, CutOff = 100;
    private const float LineHeight = 40;

    /// <summary>By the player's number.</summary>
    private static readonly Rgba[] color = [new(0, 1, 0), new(0, 1, 1), new(0, 0, 1), new(1, 0, 1), new(1, 0, 0), new(1, 0.92156863f, 0.015686275f)];

    private static Node group;
    private static netplayPulse self;

    private Text txt;
    private Vec2 entry0Pos;
    private int lastReceivedFrame, lastSentFrame, nextPulseFrame;
    /// <summary>Game frames between the sender's clock and ours at his last sign of life.</summary>
    private int frameLag;

    public override void OnStart()
    {
        if (!Global.isMulti)
        {
            node.Active = false;
            return;
        }
        txt = Get<Text>();
        if (!Exists(self) && !Exists(uiEndCoop.instance)) BecomeOwnLine();
        txt.Value = node.Name;
    }

    private void BecomeOwnLine()
    {
        self = this;
        group = node.Parent;
        entry0Pos = Get<Rect>().Position;
        NameAfter(Global.GetPhotonPlrID());
        Services.Log.Line("self=" + node.Name);
        updateDisplay();
    }

    private void NameAfter(int player)
    {
        node.Name = "pulse" + player;
        txt = Get<Text>();
        txt.Value = node.Name;
        txt.Color = color[Math.Abs(player) % color.Length];
    }

    public override void OnStep()
    {
        if (txt == null) return;
        if (Common.frameCount >= nextPulseFrame)
        {
            bool isHeard = lastReceivedFrame > Common.frameCount - TickSteps && frameLag < LateFrames;
            txt.Value += isHeard ? "_" : "n";
            if (txt.Value.Length > LongestText) txt.Value = node.Name + txt.Value[CutOff..];
            nextPulseFrame = Common.frameCount + TickSteps;
        }
        if (self != this || Common.frameCount < lastSentFrame) return;
        Multi.sendMsg("pulse");
        lastSentFrame = Common.frameCount + PulseSteps;
    }

    public override void OnDestroy()
    {
        if (self != this) return;
        Services.Log.Line("OnDestroy self " + node.Name);
        self = null;
    }

    /// <summary>Stacks the lines downward.</summary>
    public static void updateDisplay()
    {
        if (!Exists(self)) return;
        for (int i = 0; i < group.Children.Count; i++)
            if (group.Children[i].Get<Rect>() is { } line) line.Position = self.entry0Pos - new Vec2(0, LineHeight * i);
    }

    /// <summary>A new match begins with empty lines.</summary>
    public static void clearPulse()
    {
        if (!Exists(self)) return;
        foreach (Node line in group.Children)
            if (line.Get<netplayPulse>()?.txt is { } text) text.Value = line.Name;
    }

    /// <summary>Something was sent, so the next sign of life can wait.</summary>
    public static void sendPulse()
    {
        if (Exists(self)) self.lastSentFrame = Common.frameCount;
    }

    /// <param name="sentFrame">Game frame on the sender's clock.</param>
    public static void receivePulse(int id, int sentFrame)
    {
        if (!Exists(group) || !Exists(self)) return;
        netplayPulse line = group.Find("pulse" + id)?.Get<netplayPulse>() ?? AddLine(id);
        line.lastReceivedFrame = Common.frameCount;
        line.frameLag = Global.gameFrame - sentFrame;
    }

    private static netplayPulse AddLine(int player)
    {
        Node copy = self.node.Clone();
        netplayPulse line = copy.Get<netplayPulse>();
        line.NameAfter(player);
        copy.SetParent(group, false);
        updateDisplay();
        return line;
    }

    public static void OnPlrLeft(int id)
    {
        if (!Exists(self)) return;
        Node line = group.Find("pulse" + id);
        Services.Log.Line($"onPlrLeft {id}={line?.Name}");
        DestroyNow(line);
        updateDisplay();
    }
}
