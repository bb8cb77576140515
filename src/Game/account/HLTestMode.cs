namespace Strovia.Game.server;

/// <summary>Switches the diagnostic texts on in the scene that holds it.</summary>
public class HLTestMode : Component
{
    public override void OnStart()
    {
        Services.Log.Line("HLTestMode HLServer.isDebug = true");
        HLServer.isDebug = true;
    }
}
