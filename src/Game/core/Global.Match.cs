namespace Strovia.Game.core;

public partial class Global
{
    /// <summary>Fills both sides of <see cref="teamListGame"/> from the team lists of the mode being played.</summary>
    public static void UpdateTeamListGame() => throw new NotImplementedException();
    public static string fromList(List<string> list) => string.Join(',', list);
    public static Node RootRoom() => rootRoom;
    public static int GetMapID() => throw new NotImplementedException();
    public static int modeID() => isCoop ? diffID + 3 : isStory ? diffID : 6;
    public static bool isStoryOrCoop() => isStory || isCoop;
    public static bool hasTypeAbility() => isStoryOrCoop();
    public static bool isHost() => throw new NotImplementedException();
    public static int GetPhotonPlrID() => throw new NotImplementedException();
    public static int GetMyLag() => throw new NotImplementedException();
    public static bool isArcadeStick(int controllerPlayerID) => Services.Input.Ready && gamepadLayout == 3;
    /// <summary>Name of the font that the current language needs; null for the usual one.</summary>
    public static string GetCurrentLanguageFont() => throw new NotImplementedException();
}
