namespace Strovia.Game.frontend;

public partial class uiWin : Component
{
    /// <summary>The won fight had the boost that doubles experience; the boosts themselves end with the fight.</summary>
    public static bool hasDoubleXP;
}
