namespace Strovia.Game.account;

/// <summary>Says that the server hasn't answered yet.</summary>
public class DevText : Component
{
    public override void OnFrame() => Get<Text>().Value = HLServer.gotServerWallet ? "" : Services.Locale.Text("Waiting for Server..");
}
