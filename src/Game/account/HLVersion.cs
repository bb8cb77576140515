namespace Strovia.Game.account;

/// <summary>Tells who is playing which version: what one needs to know when somebody asks for help.</summary>
public sealed class HLVersion : Component
{
    public override void OnFrame() => Get<Text>().Value = Kit.Say("Player id:{0} V:{1}", HLAuth.uid(), Services.Device.AppVersion);
}
