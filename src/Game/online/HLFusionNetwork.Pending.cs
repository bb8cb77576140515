namespace Strovia.Game.online;

public partial class HLFusionNetwork : Component
{
    /// <summary>This player decides for the room.</summary>
    public static bool IsSceneAuthority => false;
    /// <summary>This player's number in the room, from 1.</summary>
    public static int LocalPlayer => 0;
}
