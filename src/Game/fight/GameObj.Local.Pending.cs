namespace Strovia.Game.fight;

public partial class GameObj
{
    /// <summary>Driven by this device, or owned by something that is.</summary>
    public bool isPlrLocal() => Exists(targetObj) ? targetObj.isPlrLocal() : node?.Get<HolCtrl>() is { ctrlType: > 0 };
}
