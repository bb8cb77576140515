namespace Strovia.Game.fight;

/// <summary>What a fighter's record, the mode and the difficulty make of its health and damage.</summary>
public partial class Player
{
    public static float getMaxHP(CharInfo info, bool isAI, int teamID, string objectID) => throw new NotImplementedException();
    public static float getDmg(CharInfo info, bool isAI, int teamID, string objectID) => throw new NotImplementedException();
    public static float getBaseDamage(CharInfo info, bool isAI, int teamID, string objectID) => throw new NotImplementedException();
    public static float getMagicDamage(CharInfo info, bool isAI, int teamID, string objectID) => throw new NotImplementedException();
    public float getBaseDmg() => getBaseDamage(info, isAI, teamID, objectID);
    public float getMagicDmg() => getMagicDamage(info, isAI, teamID, objectID);
    public static float getStarRatio(int starCount) => starCount switch { 2 => 1.35f, 3 => 1.6f, 4 => 1.82f, _ => 1 };
    public static bool isCalledFriend(CharInfo info) => throw new NotImplementedException();
    public static float GetMyTeamLuck() => throw new NotImplementedException();
    public float getCrouchBoxHeight() => 1.5f / scale;
}
