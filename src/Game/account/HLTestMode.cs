namespace Strovia.Game.account;

/// <summary>In a scene it shows developers what players needn't know: frames, lag, who hits whom, and a way back and forth in time.</summary>
public sealed class HLTestMode : Component
{
    public override void OnStart()
    {
        Services.Log.Line("HLTestMode HLServer.isDebug = true");
        HLServer.isDebug = true;
    }
}
