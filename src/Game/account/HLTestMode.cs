namespace Strovia.Game.account;

/// <summary>Turns on the debug mode, which shows developers frame numbers, lag, hits, and a way back and forth in time.</summary>
public sealed class HLTestMode : Component
{
    public override void OnStart()
    {
        Services.Log.Info("HLTestMode HLServer.isDebug = true");
        HLServer.isDebug = true;
    }
}
