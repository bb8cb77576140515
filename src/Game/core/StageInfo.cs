namespace Strovia.Game.core;

/// <summary>
/// What a match is about: the arena, the enemies and the rules of one stage. Only the stage id travels between screens and
/// players; whoever needs the description builds it again. The record may be changed afterwards.
/// </summary>
public sealed partial class StageInfo
{
    /// <summary>Time limit in game seconds; 0 for none.</summary>
    public int time;
    /// <summary>Above 0: only fighters of this type may play.</summary>
    public int charType;
    /// <summary>Above 0: only fighters of this star tier may play.</summary>
    public int charStar;
    /// <summary>Number of the arena; 0 is the training room.</summary>
    public int mapID;
    /// <summary>Enemies on the field at once; the others wait in reserve.</summary>
    public int fighterCount;
    /// <summary>The player's fighters on the field at once; 0 takes fighterCount.</summary>
    public int allyCount;
    /// <summary>Fighter ids in order; the one at position i becomes "e" + i.</summary>
    public string[] enemyList = [];
    /// <summary>Title of the stage; null when it has none.</summary>
    public string? bossName;
    /// <summary>Fighter ids of the bosses, joined by commas.</summary>
    public string bossList = "";
    /// <summary>Cutscene before the stage; null for none.</summary>
    public string? introScene;
    /// <summary>Tug of war: both sides share one amount of health.</summary>
    public bool isSeeSaw;
    /// <summary>Free for all: every enemy is a team of its own.</summary>
    public bool isFFA;
    public bool hasBossIntro;
    public bool sidekickIntro;
    /// <summary>Only the captain of the player's team fights.</summary>
    public bool justCaptain;
    /// <summary>Factor of the enemies' damage.</summary>
    public float dmgRatio = 1;
    /// <summary>Size of a boss; 0 leaves it as it is.</summary>
    public float bossScale;
    /// <summary>Everybody's maximum health in a tug of war.</summary>
    public float maxHPSeesaw;
    /// <summary>Factors of the enemies' health by position; the last one holds for all further enemies.</summary>
    public float[] hpRatio = [1];
    /// <summary>The difficulties (0 easy, 1 normal, 2 hard) at which the enemies decide as often as the great bosses do.</summary>
    public int[] quickFoes = [];
    /// <summary>Behind the boss, the player's team meets its own shadows.</summary>
    public bool hasShadows;
    /// <summary>The giant of arena 14 only watches.</summary>
    public bool kaijuWatches;

    // ---- What is said of it before ----

    /// <summary>Factor of the enemies' strength where the screens guess who is favoured.</summary>
    public float favour = 1;
    /// <summary>The second enemy counts as their captain there, not the first.</summary>
    public bool secondLeads;
    /// <summary>A boss fight is announced, though it isn't the last stage of its floor.</summary>
    public bool announcesBoss;
    /// <summary>Who waits behind the doors in place of the enemies that are seen on them; null as a rule.</summary>
    public string? surprise;

    public bool IsBoss(string fighter) => Array.IndexOf(bossList.Split(','), fighter) >= 0;

    /// <summary>The player's captain goes in alone.</summary>
    public bool IsSolo => justCaptain || isFFA;

    /// <summary>The player's fighters on the field at once.</summary>
    public int AtOnce => IsSolo ? 1 : allyCount > 0 ? allyCount : fighterCount;

    /// <summary>So many of the player's team ever fight. Where all share their health nobody falls, so nobody takes his place.</summary>
    public int Fighting => IsSolo || isSeeSaw ? AtOnce : int.MaxValue;

    /// <summary>So many come along: in a tug of war one more stands ready than is on the field.</summary>
    public int TeamSize => IsSolo ? 1 : isSeeSaw ? AtOnce + 1 : int.MaxValue;
}
