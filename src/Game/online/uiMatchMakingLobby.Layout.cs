namespace Strovia.Game.online;

public sealed partial class uiMatchMakingLobby
{

    public static Node Build()
    {
        Kit screen = Kit.Screen("uiMatchMakingLobby", Layer.Over, hasCanvasChild: false);
        var search = screen.Root.Add<uiMatchMakingLobby>();
        screen.Backdrop(Tones.Magic, Tones.Dusk, 640, 330);
        screen.Giant("txtHeader", 640, 120, 1100, 76);
        screen.Text("txtBody", 640, 168, 900, 26, Align.Center, TextStyle.Body, text: uiLobbyFusion.TextAlone);
        Kit team = screen.Group("world");
        for (int k = 2; k >= 0; k--)
        {
            float x = 330 + (k == 0 ? 0 : k == 1 ? -170 : 170), y = k == 0 ? 540 : 480, size = k == 0 ? 270 : 200;
            team.Image("podium" + k, x - size / 2, y - 26, size, 54, "screens", "podium");
            team.Fighter("char" + k, "", "stand", x, y, size, speed: .8f, room: (10, 186, 780));
        }
        screen.Spinner("Loading", 930, 390, 110);
        screen.Text("unknown", 930, 440, 150, 130, Align.Center, TextStyle.Headline, Tones.Yellow, "?");
        Advice.Build(screen, 820, 590, 420, 104, isAfterLoss: false);
        Button cancel = screen.Bottom.Button("btnCancelSearch", 490, 610, 300, 78, search.Leave, size: 30);
        cancel.node.Add(new HLCheckButtonPress { PressBack = true });
        cancel.node.Add<HLSetFocus>();
        return screen.Root;
    }

    private void ShowTeam()
    {
        for (int k = 0; k < 3; k++)
            node.Part<Figure>("iPhoneXScaling/world/char" + k).Id = Global.teamListPVP[0, k] ?? "";
    }
}
