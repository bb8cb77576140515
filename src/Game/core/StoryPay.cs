namespace Strovia.Game.core;

/// <summary>
/// What a story fight has brought. A victory is booked at its knock-out, a defeat when the screen behind the fight opens or the window is closed
/// before; that screen shows both.
/// </summary>
public sealed class StoryPay
{
    /// <summary>Who has fought. A hired friend is among them, and who has jumped in, though they leave the team with the fight's screen.</summary>
    public readonly List<string> team = [.. Global.teamListGame[1]];
    /// <summary>So many of them, the first ones, learn from it. Nobody keeps who has jumped in.</summary>
    public readonly int learners;

    public bool isBooked;
    /// <summary>The team's experience, which goes to the account and in equal shares to the fighters, and who has reached a new level by it.</summary>
    public float xp;
    public readonly List<string> risen = [];
    /// <summary>1 when the story team may now have one star more.</summary>
    public int stars;
    public float coins;
    /// <summary>The bonus that an advert would bring is among the coins.</summary>
    public bool hasBonus;

    /// <summary>The stage that was won, and the furthest open one before.</summary>
    public int stage, unlockedBefore;
    public int NextStage => Math.Min(stage, Story.LastStage) + 1;
    /// <summary>The fighter who was drawn for it on this device, or "".</summary>
    public string drawn = "";

    public StoryPay()
    {
        learners = team.Count;
        if (Global.Match.isContinue && !team.Exists(static id => CharInfo.BaseName(id) == Global.Match.continueCharID)) team.Add(Global.Match.continueCharID);
    }

    public bool IsFirstClear => NextStage > unlockedBefore;
    public bool IsFirstBossClear => IsFirstClear && stage % Story.StagesPerFloor == 0;
}
