namespace Strovia.Game.frontend;

/// <summary>The plate that says how a stage is fought, or which fighters it demands, and whether the team does it.</summary>
public static class TeamRule
{
    /// <summary>One of these is shown: so many stars or one type, for everybody or only for the captain.</summary>
    /// <param name="hasWords">Where a stage takes anybody, the plate says its rule in words; otherwise there is none then.</param>
    public static void Build(Kit corner, float x, float y, bool hasWords = false)
    {
        const float Width = 258, Height = 104;
        Kit rule = corner.Panel("uiRule", x, y, Width, Height, slant: .06f, radius: 12, drop: 6);
        if (hasWords)
        {
            Kit words = rule.Group("words");
            words.Text("txtRule", x + Width / 2, y + 28, Width - 28, 21, Align.Center, TextStyle.Button, Tones.Yellow, "");
            words.TextBox("txtLine", x + 12, y + 34, Width - 26, 64, Kit.SmallestText, text: "");
        }
        y += 8;
        rule.Node.Add<Animator>();
        rule.Node.Add<Flinch>();
        foreach (string who in (string[])["", "Captain"])
        {
            Kit stars = rule.Group("star" + who), types = rule.Group("type" + who);
            Label(stars, "star" + who, x + 88, y + 38);
            Label(types, "type" + who, x + 88, y + 38);
            for (int tier = 1; tier <= 4; tier++)
            {
                Kit mark = stars.Group(tier + "star");
                for (int i = 0; i < tier; i++) mark.Icon("icon" + i, "star", x + 104 + i * 30, y + 62, 14, Tones.Yellow);
                mark.Node.Active = false;
            }
            for (int type = 1; type < Tones.TypeNames.Length; type++)
            {
                Kit mark = types.Group("type" + type);
                mark.TypeBadge("icon", type, x + 44, y + 44, 24);
                mark.Text("txt", x + 86, y + 68, 160, 21, style: TextStyle.Body, text: Kit.Say("ruleTypeCaptain", TextDB.GetTypeDisplayName(type)));
                mark.Node.Active = false;
            }
            stars.Node.Active = types.Node.Active = false;
        }
        rule.Mark("iconTick", x + 246, y - 2, 14).node.Active = false;

        static void Label(Kit group, string term, float x, float y) =>
            group.Text("txtWho", x, y, 150, 20, style: TextStyle.Body, colour: Tones.Hint, text: Kit.Say("uiTeamStart/uiRule/" + term));
    }

    /// <summary>The rule, and the time where it is limited.</summary>
    public static string Headline(StageInfo stage, int own)
    {
        string rule = TextDB.GetStageRule(stage, Global.stageID, own);
        return stage.time > 0 ? $"{rule} · {stage.time / 60}:{stage.time % 60:00}" : rule;
    }

    public static void Show(Node rule, StageInfo stage)
    {
        string who = stage.justCaptain ? "Captain" : "";
        if (stage.charStar > 0) Mark("star" + who, uiTeamStart.GetNextStar(stage.charStar) + "star");
        if (stage.charType > 0) Mark("type" + who, "type" + uiTeamStart.GetNextType(stage.charType));
        bool isChoosy = stage.charStar > 0 || stage.charType > 0;
        Node? words = rule.Find("words");
        rule.Active = isChoosy || words != null;
        words?.Active = !isChoosy;
        rule.SetText("words/txtRule", Headline(stage, Global.teamListStory.Count));
        rule.SetText("words/txtLine", TextDB.ExplainStageRule(stage, Global.stageID, Global.teamListStory.Count));
        rule.Part("iconTick").Active = isChoosy && uiTeamStart.IsTeamAllowed(stage);

        void Mark(string kind, string sign)
        {
            Node signs = rule.Part(kind);
            signs.Active = signs.Part(sign).Active = true;
        }
    }
}
