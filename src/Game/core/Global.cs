namespace Strovia.Game.core;

/// <summary>
/// The state of the session: what is being played, the player's account, and the settings of the device. Everything is static, so that a fight
/// without a scene can use it. Parts that need more than this folder, such as saving, are extensions of this class in other folders.
/// </summary>
public partial class Global : Component
{
    /// <summary>The only instance. Coroutines that must outlast a screen run on it.</summary>
    public static Global Instance = null!;

    public override void OnCreate()
    {
        Instance = this;
        Item.initItemsAll();
    }
}
