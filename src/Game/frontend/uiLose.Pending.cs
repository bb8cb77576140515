namespace Strovia.Game.frontend;

public partial class uiLose : Component
{
    /// <summary>Story fights lost in a row.</summary>
    public static int loseCountLocal;
}
