namespace Strovia.Game.account;

/// <summary>Initialises crash reports and mobile analytics.</summary>
public class CrashlyticsInit : Component
{
    public static bool isCrashlyticsReady;

    public override void OnCreate() => Services.CrashReports.CheckAvailability(static error =>
    {
        isCrashlyticsReady = error == null;
        if (!isCrashlyticsReady)
        {
            Services.Log.Error("Crash reports can't be sent: " + error);
            return;
        }
        Services.CrashReports.StartCollecting(HLAuth.uid());
        Services.MobileAnalytics.SetUser(HLAuth.uid());
    });
}
