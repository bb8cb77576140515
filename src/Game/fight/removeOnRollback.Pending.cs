namespace Strovia.Game.fight;

public partial class removeOnRollback : Component
{
    /// <summary>Effects that the fight has shown, so that a repeated frame doesn't show them again.</summary>
    public static readonly Dictionary<string, Node> dupeMap = [];
}
