namespace Strovia.Game.core;

/// <summary>Names and titles that the screens show, built from game data and the texts of the player's language.</summary>
public static partial class TextDB
{
    public static string GetDisplayName(string name) => throw new NotImplementedException();
    public static string GetSubtitle(string name) => throw new NotImplementedException();
    public static string GetTypeName(int type) => throw new NotImplementedException();
    public static string GetTypeDisplayName(int type) => throw new NotImplementedException();
    public static string GetTeamName(int teamID) => throw new NotImplementedException();
    public static string GetStageRule(StageInfo info, int stageID) => throw new NotImplementedException();
    public static string GetRivalText(string name) => throw new NotImplementedException();
    public static string GetMapName(int mapID) => throw new NotImplementedException();
}
