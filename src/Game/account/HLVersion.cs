namespace Strovia.Game.account;

/// <summary>Shows the player's number and the version of the game, for questions to support.</summary>
public sealed class HLVersion : Component
{
    public override void OnFrame() => Get<Text>().Value = Kit.Say("Player id:{0} V:{1}", HLAuth.uid(), Services.Device.AppVersion);
}
