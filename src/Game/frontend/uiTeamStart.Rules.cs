namespace Strovia.Game.frontend;

/// <summary>Whether the team is what the stage demands.</summary>
public sealed partial class uiTeamStart
{
    public static int GetNextStar(int star) => TeamRules.GetNextStar(star);
    public static int GetNextType(int type) => TeamRules.GetNextType(type);

    /// <summary>Everybody has that many stars; where only the captain fights, only he counts.</summary>
    public static bool CheckTeamStar(int star) => Bound().All(id => Global.getCharInfo(id).starCount == star);

    public static bool CheckTeamType(int type) => Bound().All(id => Global.getCharInfo(id).type == type);

    private static IEnumerable<string> Bound() => Global.teamListStory.Take(Global.currentStageInfo.justCaptain ? 1 : int.MaxValue);

    public static bool IsTeamAllowed(StageInfo stage) =>
        HasStarsFor(stage) && (stage.charType <= 0 || CheckTeamType(GetNextType(stage.charType)));

    /// <summary>He is what the stage demands.</summary>
    internal static bool MayFight(string id) => Global.currentStageInfo is var stage && Global.getCharInfo(id) is var info
        && (stage.charStar <= 0 || info.starCount == GetNextStar(stage.charStar)) && (stage.charType <= 0 || info.type == GetNextType(stage.charType));

    /// <summary>The part of the stage's rule that the team breaks.</summary>
    private static string Demand(StageInfo stage) => TextDB.GetDemand(stage, HasStarsFor(stage));

    /// <summary>The same for whoever has to look for others.</summary>
    private static string BrokenRule(StageInfo stage) => Kit.Say("ruleHelp", Demand(stage), Kit.Say("uiTeamStart/btnTeam"));

    private static bool HasStarsFor(StageInfo stage) => stage.charStar <= 0 || CheckTeamStar(GetNextStar(stage.charStar));
}
