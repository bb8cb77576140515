using System.Globalization;
using Strovia.Desktop.Devices;
using Strovia.Desktop.Sound;
using Strovia.Engine;
using Strovia.Game;
using Strovia.Game.account;
using Strovia.Game.core;
using Strovia.Game.fight;
using Strovia.Game.frontend;
using Strovia.Game.match;
using Strovia.Game.online;
using Strovia.Game.tools;
using Strovia.Game.ui;

namespace Strovia.Desktop;

internal static class Program
{
    internal const string LinkScheme = "strovia:";
    private const string Debug = "--debug";

    private static int Main(string[] args)
    {
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        if (LinuxParts.LacksOpenSsl)
        {
            Sdl.Complain("Strovia needs OpenSSL, and it isn't here; on Debian and Ubuntu the package openssl brings it.");
            return 1;
        }
        HttpClient.DefaultProxy = new LocalBypass(HttpClient.DefaultProxy);
        try
        {
            return args switch
            {
                ["fight", ..] => FightRunner.Run(args),
                ["room", ..] => RoomFight.Run(args),
                ["shot", ..] => ShotCommand.Run(args),
                ["pictures", ..] => PicturesCommand.Run(args),
                ["book", ..] => FightBook.Run(args),
                ["server", ..] => ServerCommand.Run(args),
                _ => Play(args),
            };
        }
        catch (Misunderstanding e)
        {
            Console.Error.WriteLine(e.Message);
            return 2;
        }
        catch (DataProblem e)
        {
            Sdl.Complain(e.Message);
            return 1;
        }
    }

    private static int Play(string[] args)
    {
        var orders = new Orders("the game", args.Where(static word => !word.StartsWith(LinkScheme, StringComparison.Ordinal)), "--server URL", Debug);
        if (orders.Words is [var word, ..])
            throw new Misunderstanding($"\"{word}\" is no command. Without one the game starts; the others are fight, book, shot, pictures, room and server.");
        string link = Array.Find(args, static a => a.StartsWith(LinkScheme, StringComparison.Ordinal)) ?? "";
        if (link != "" && LinkDoor.Pass(DataFolder.Usual, link)) return 0;
        Services.Log = new ConsoleLog(orders.Has(Debug));
        LargeBlocks.Return();
        Scaling.Know();
        Rehearsal.Begin();
        Sdl.NamePadButtonsByPlace();
        Environment.SetEnvironmentVariable("SDL_IME_SHOW_UI", "1");         // otherwise Windows hides the candidates while Chinese is typed
        using var farewell = new Farewell();
        using var data = new DataFolder(DataFolder.Usual);
        var prefs = new FilePrefs(Path.Combine(data.Path, "preferences.json"))
        {
            Trouble = static fails => World.Post(() => uiPopup.ShowPopupMini(Services.Locale.Text(fails ? "savingFails" : "savingWorks"))),
        };
        Services.Prefs = prefs;
        Services.Audio = Speaker.Open();
        Services.Http = new WebHttp();
        Services.Rooms = RoomService.Open;
        using var own = new OwnServer(Path.Combine(data.Path, "server"));
        using var window = new GameWindow(() =>
        {
            Begin(orders.Has(Debug));
            if (ServerAddress.IsOwn) own.Start();
            if (prefs.IsLost) HLAuth.Recover();
            if (data.IsAnothers) uiPopup.ShowPopupMini(Services.Locale.Text("uiStartup/txtSecondWindow"));
        });
        Services.Device = new DesktopDevice(window, data) { LaunchLink = link };
        ChooseServer(orders.Text("--server"), own);          // needs the device: accounts that it puts aside are encrypted with its key
        using LinkDoor? links = data.IsAnothers ? null : new LinkDoor(data.Path, later =>
        {
            Sdl.Raise(window.Window.Handle);
            HLProcessDeepLinkMngr.Instance?.onDeepLinkActivated(later);
        });
        Services.Share = new PictureShelf();
        return window.Show();
    }

    /// <summary>
    /// "--server ADDRESS" is remembered until another is named; "--server own" goes back to the server inside the game. That one exists in any
    /// case, for players who return to it.
    /// </summary>
    private static void ChooseServer(string? asked, OwnServer own)
    {
        ServerAddress.Home = own;
        Homecoming.Begin();
        if (asked != null && asked != ServerAddress.Own && ServerAddress.Read(asked) == null)
            Services.Log.Error(ServerAddress.Refusal(asked));
        else if (asked != null) ServerAddress.AtStart = asked;
        if (ServerAddress.AtStart == ServerAddress.Own || !ServerAddress.Use(ServerAddress.AtStart)) ServerAddress.Use(own.Address, isOwn: true);
    }

    private static void Begin(bool isDebug)
    {
        GameTemplates.Register();
        Outside.View = new FightView();
        Outside.Hud = new FightHud();
        Outside.Match = new LiveMatch();
        Global.Create();
        Node? first = World.Instantiate("uiStartup");
        if (isDebug) first?.Add<HLTestMode>();
    }
}
