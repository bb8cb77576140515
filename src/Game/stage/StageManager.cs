namespace Strovia.Game.stage;

/// <summary>Decoration of the wrestling ring: fighters in reserve wait outside the ropes, and screens show the captains.</summary>
public sealed class StageManager : Component
{
    private const int RingArena = 1;
    private const float StandClipSeconds = 1.2f;

    /// <summary>Two places for each side, nearest first; those of the player's side have even numbers.</summary>
    private static readonly string[] waitPlaceNames = ["posWait0", "posWait1", "posWait2", "posWait3"];

    /// <summary>One for each side; null for the captain.</summary>
    public static readonly string[] arenaScreenFighters = new string[2];

    private static bool IsRingArena => Exists(Global.rootRoom) && Global.currentStageInfo.mapID == RingArena;

    public override void OnStart() => OnRoundStart();

    /// <summary>Reset already here, since the pictures of the next arena are drawn before it is loaded.</summary>
    public override void OnDestroy() => Array.Clear(arenaScreenFighters);

    public static void OnRoundStart()
    {
        if (!IsRingArena || !Global.isStory) return;
        for (int i = 0; i < waitPlaceNames.Length; i++)
        {
            if (Global.rootRoom.Find(waitPlaceNames[i]) is not { } waitPlace) continue;
            while (waitPlace.Children.Count > 0) DestroyNow(waitPlace.Children[^1]);
            waitPlace.Active = true;
            List<string> team = Global.teamListGame[1 + i % 2];
            int fighterIndex = Global.currentStageInfo.fighterCount + i / 2;
            if (fighterIndex < team.Count) AddWaitingFighter(team[fighterIndex], waitPlace, 1 + i % 2);
        }
    }

    private static void AddWaitingFighter(string fighterID, Node waitPlace, int side)
    {
        Node? waitingFighter = Instantiate("char" + fighterID, waitPlace, waitPlace.Position, -MoveScripts.Get(GameObj.GetCharNo(fighterID))?.LeanAngle ?? 0);
        if (waitingFighter == null) return;
        Figure figure = waitingFighter.Part<Figure>();
        (figure.Id, figure.Order) = (Global.WithSideColours(side, fighterID), -1);      // behind those who fight
        if (waitPlace.Position.x > 0) waitingFighter.LocalScale.x *= -1;
        waitingFighter.Get<Animator>()?.Play("stand", 1 / StandClipSeconds, Rng.Visual.Next(1f), isLooping: true);
    }

    /// <summary>When a fighter enters the ring, hides it at the ropes and shows it on the screen of its side.</summary>
    public static void OnPlrLoad(Player p)
    {
        if (p.isSpawn() || !IsRingArena) return;
        int sideIndex = p.teamID == 1 ? 0 : 1;
        if (Global.gameFrame > 0) arenaScreenFighters[sideIndex] = p.SkinID;
        int placeIndex = Global.Match.pvpSpawnNo[1 + sideIndex] - Global.currentStageInfo.fighterCount;
        if (placeIndex is 0 or 1 && Global.rootRoom.Find(waitPlaceNames[2 * placeIndex + sideIndex]) is { } emptiedPlace) emptiedPlace.Active = false;
    }
}
