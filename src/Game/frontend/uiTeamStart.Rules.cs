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
    internal static bool MayFight(string id) => MayFight(Global.currentStageInfo, id);

    private static bool MayFight(StageInfo stage, string id) => Global.getCharInfo(id) is var info
        && (stage.charStar <= 0 || info.starCount == GetNextStar(stage.charStar)) && (stage.charType <= 0 || info.type == GetNextType(stage.charType));

    /// <summary>The part of the stage's rule that the team breaks.</summary>
    private static string Demand(StageInfo stage) => TextDB.GetDemand(stage, HasStarsFor(stage));

    /// <summary>The same for whoever has to look for others.</summary>
    private static string BrokenRule(StageInfo stage) => Kit.Say("ruleHelp", Demand(stage), Kit.Say("uiTeamStart/btnTeam"));

    private static bool HasStarsFor(StageInfo stage) => stage.charStar <= 0 || CheckTeamStar(GetNextStar(stage.charStar));

    // ---- Teams changed for a stage ----

    /// <summary>The team as it was when a stage refused it, or empty.</summary>
    private static ref List<string> RefusedTeam => ref Global.My.refusedTeams[Global.My.teamSlot];

    /// <summary>
    /// The player left the stage without winning it. The old team comes back for the first stage that takes it, or refuses the changed one too.
    /// </summary>
    private static void TakeTeamBack()
    {
        if (RefusedTeam.Count == 0) return;
        List<string> changed = Global.teamListStory;
        bool isOther = Global.My.refusedBy[Global.My.teamSlot] != Global.stageID && !IsTeamAllowed(Global.currentStageInfo);
        Global.teamListStory = WithoutStandIns(Global.My.teamSlot);
        if (isOther || IsTeamAllowed(Global.currentStageInfo)) RefusedTeam = [];
        else Global.teamListStory = changed;
    }

    /// <summary>The stage is won.</summary>
    internal static void TakeTeamsBack()
    {
        for (int slot = 0; slot < Global.strTeamSlot.Length; slot++)
        {
            if (Global.My.refusedTeams[slot].Count > 0) Global.strTeamSlot[slot] = WithoutStandIns(slot);
            Global.My.refusedTeams[slot] = [];
        }
    }

    private static bool IsSame(string id, string other) => CharInfo.BaseName(id) == CharInfo.BaseName(other);

    /// <summary>Undoes only what the stage demanded. Skins, newcomers and the order that the player has chosen since then stay.</summary>
    private static List<string> WithoutStandIns(int slot)
    {
        List<string> before = Global.My.refusedTeams[slot], now = Global.strTeamSlot[slot];
        StageInfo stage = new(Global.My.refusedBy[slot]);
        bool IsStandIn(string id) => MayFight(stage, id) && (stage.justCaptain ? id == now[0] : !uiTeamSelect.containsChar(id, before));
        List<string> team = [.. now.Where(id => !IsStandIn(id))];
        foreach (string id in before.Where(id => !uiTeamSelect.containsChar(id, team)).OrderBy(id => MayFight(stage, id) && !now.Exists(other => IsSame(other, id))).ToArray())
            if (team.Count < before.Count && team.Append(id).Sum(static id => Global.getCharInfo(id).starCount) <= Global.GetStarMax())
                team.Insert(Math.Min(before.IndexOf(id), team.Count), now.Find(other => IsSame(other, id)) ?? id);
        return MayFight(stage, before[0]) ? team : [.. team.OrderBy(id => !IsSame(id, before[0]))];
    }
}
