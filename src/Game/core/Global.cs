namespace Strovia.Game.core;

/// <summary>
/// The state of the session: what is being played, who the player is, what he owns and how the device is set. Everything is
/// static, so that a fight without a scene can use it. What needs more than this folder, such as saving, is written where it belongs, as
/// an extension of this class.
/// </summary>
public partial class Global : Component
{
    /// <summary>The one living object: waiting that outlives a screen starts on it.</summary>
    public static Global Instance = null!;

    public override void OnCreate()
    {
        Instance = this;
        Item.initItemsAll();
    }
}
