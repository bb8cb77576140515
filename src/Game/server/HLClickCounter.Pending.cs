namespace Strovia.Game.server;

public partial class HLClickCounter : Component
{
    /// <summary>Clicks and events by name; null until first needed.</summary>
    public static Dictionary<string, long> data;
}
