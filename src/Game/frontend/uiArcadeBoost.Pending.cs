namespace Strovia.Game.frontend;

public partial class uiArcadeBoost : Component
{
    public const int Count = 4;
    /// <summary>Boosts bought for the run, 0 to 3.</summary>
    public static readonly List<int> list = [];

    public static bool hasBoost(int n) => Global.isArcade && list.Contains(n);
}
