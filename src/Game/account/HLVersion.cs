namespace Strovia.Game.server;

/// <summary>Tells who is playing which version: what one needs to know when somebody asks for help.</summary>
public sealed class HLVersion : Component
{
    public override void OnFrame() => Get<Text>().Value = $"Player id:{HLAuth.uid()} V:{Services.Device.AppVersion}";
}
