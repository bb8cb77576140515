namespace Strovia.Game.account;

/// <summary>Initialises crash reports and mobile analytics.</summary>
public class CrashlyticsInit : Component
{
    public static bool isCrashlyticsReady;

    public override void OnCreate() => Services.Crashes.Check(static problem =>
    {
        isCrashlyticsReady = problem == null;
        if (!isCrashlyticsReady)
        {
            Services.Log.Error("Crash reports can't be sent: " + problem);
            return;
        }
        Services.Crashes.Collect(HLAuth.uid());
        Services.MobileAnalytics.SetUser(HLAuth.uid());
    });
}
