namespace Strovia.Game.frontend;

/// <summary>Two doors with the teams on them, which open onto the fight.</summary>
public sealed class uiVS : Component
{
    public static uiVS instance;
    /// <summary>The announcer hasn't told the rule of the chosen stage yet.</summary>
    public static bool needsAnnounceRule;

    public static void announceRule(int stageID) => throw new NotImplementedException();
}
