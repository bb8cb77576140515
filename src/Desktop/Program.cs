using System.Globalization;
using Strovia.Desktop.Devices;
using Strovia.Desktop.Sound;
using Strovia.Engine;
using Strovia.Game;
using Strovia.Game.core;
using Strovia.Game.fight;
using Strovia.Game.match;
using Strovia.Game.online;

namespace Strovia.Desktop;

internal static class Program
{
    private static int Main(string[] args)
    {
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        return args switch
        {
            ["fight", ..] => FightRunner.Run(args),
            ["shot", ..] => Shot.Run(args),
            _ => Play(),
        };
    }

    private static int Play()
    {
        using var data = new DataFolder(DataFolder.Usual);
        Services.Prefs = new FilePrefs(Path.Combine(data.Path, "preferences.json"));
        Services.Audio = Speaker.Open();
        Services.Http = new WebHttp();
        Services.Rooms = RoomService.Open;
        using var window = new GameWindow(Begin);
        Services.Device = new DesktopDevice(window, data);
        Services.Share = new PictureShelf();
        window.Run();
        return 0;
    }

    private static void Begin()
    {
        GameTemplates.Register();
        Outside.View = new FightView();
        Outside.Hud = new FightHud();
        Outside.Match = new LiveMatch();
        Global.Create();
        World.Instantiate("uiStartup");
    }
}
