namespace Strovia.Game.economy;

/// <summary>Shows all fighters whom the drafts in the shop can bring.</summary>
public sealed class uiChances : GameScreen
{
    private const int InRow = 17;
    private const float Side = 62, Step = 68;

    public static Node Build()
    {
        Kit screen = Kit.Screen("uiChances", Layer.Over);
        var chances = screen.Root.Add<uiChances>();
        screen.Backdrop(Tones.Info, Tones.Sea);
        screen.BackButton(chances.btnBack).node.Add<HLSetFocus>();
        screen.Headline(text: Kit.Say("uiTeamPreDraft/btnChance"));
        AddPool(screen, "btnValue", "valueDraft", 100);
        AddPool(screen, "btnSpecial", "rareDraft", 336);
        screen.TextBox("txtChance", 140, 584, 1000, 100, 26, text: Kit.Say("uiTeamPreDraft/txtChance"));
        return screen.Root;
    }

    private static void AddPool(Kit screen, string name, string pool, float y)
    {
        Kit panel = screen.Panel(name, 40, y, 1200, 216, slant: .01f);
        panel.Text("txt", 640, y + 46, 900, 30, Align.Center, TextStyle.Button, text: Kit.Say("uiTeamPreDraft/" + name));
        int place = 0;
        foreach (string id in DraftPools.Of(pool))
        {
            float x = 65 + place % InRow * Step, top = y + 64 + place / InRow * Step;
            panel.Portrait(id, x, top, Side, Side, id, Tones.OfType(new CharInfo(id, false).type), line: 3);
            place++;
        }
    }

    public void btnBack() => GoBack();
}
