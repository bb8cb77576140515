namespace Strovia.Game.account;

/// <summary>A text that shows as long as the server hasn't answered.</summary>
public class DevText : Component
{
    public override void OnFrame() => Get<Text>().Value = HLServer.gotServerWallet ? "" : Services.Locale.GetText("Waiting for Server..");
}
