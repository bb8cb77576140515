namespace Strovia.Game.match;

/// <summary>A big banner over the fight that is posed from the game clock, so that it shows the same picture after a jump in time.</summary>
public partial class GameStateUI : Component
{
    public static void spawn(string prefabName, string animName, float maxFrame, Node tParent) => throw new NotImplementedException();
}
