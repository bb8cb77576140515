namespace Strovia.Game.core;

/// <summary>
/// The state of the session: what is being played, who the player is, what he owns and how the device is set. Everything is
/// static, so that a fight without a scene can use it; the one component loads it at the start and saves it at every pause.
/// </summary>
public partial class Global : Component
{
    /// <summary>The one living object.</summary>
    public static Global Instance;

    /// <summary>Puts the session into the scene, where it outlives every screen. The program calls this once, when the services are set.</summary>
    public static void Create()
    {
        Node node = new("Global");
        node.Add<Common>();
        node.Add<Multi>();
        node.Add<FusionMenu>();
        node.Add<CrashlyticsInit>();
        node.Add<Global>();
        node.Add<HolCtrlUI>();
        World.Add(node);
        HLAds.Create();
        Add(new Node("TenjinManager")).Add<TenjinManager>();
        World.Add(new Node("links")).Add<HLProcessDeepLinkMngr>();
    }

    public override void OnCreate()
    {
        Instance = this;
        Item.initItemsAll();
        node.Add<HLAuth>();
        node.Add<HLServer>();
        node.Add<ExperimentManager>();
    }

    public override void OnStart()
    {
        loadRecord(HLAuth.uid(), true);
        Services.Reminders.AskPermission(Services.Log.Line);
    }

    public override void OnPause(bool paused)
    {
        if (!paused)
        {
            Services.Reminders.CancelAll();
            return;
        }
        LogAnalytics("OnApplicationPause");
        saveRecord(true);
        ScheduleReminders();
    }

    public override void OnFocus(bool focused)
    {
        if (focused) LogAnalytics("OnApplicationFocus");
    }

    public override void OnQuit() => saveRecord(true);
}
