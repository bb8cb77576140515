namespace Strovia.Game.core;

/// <summary>What has to be known of a room to open it again.</summary>
public sealed record LostRoom(string Name, string Code, bool IsAsync);

/// <summary>
/// What the menus remember of a player: with what a screen was opened, and what he chose there last. It ends with his account, since
/// much of it names fighters and items that are his, and when he goes to a friend or comes home, since the rooms are others there.
/// </summary>
public sealed class MenuRecord
{
    // ---- The screen that follows, for those that can be entered from several ----

    public string accountsBackTo = "", albumBackTo = "uiTitle";
    public string? directBackTo, draftShopBackTo, draftBackTo;
    public string shopBackTo = "", skinShopBackTo = "uiTitle", itemsBackTo = "", teamBackTo = "uiTeamStart", versusBackTo = "";

    /// <summary>The screens through which he came, and where the selection stood when he left each.</summary>
    public readonly List<(string Screen, string Focus)> trail = [];

    /// <summary>Codes that have opened others' rooms, by the rooms' names.</summary>
    public readonly Dictionary<string, string> roomCodes = [];
    /// <summary>The lobby opens a versus room at once, for whoever wants to fight and has found nobody.</summary>
    public bool opensRoom;
    /// <summary>The room into which the lobby leads at once, to somebody who waits there.</summary>
    public string? wantedRoom;
    /// <summary>The room from which a broken line has torn the player: the lobby brings him back.</summary>
    public LostRoom? lostRoom;
    /// <summary>A difficulty has opened, and the title hasn't said so yet.</summary>
    public bool hasNewDifficulty;
    /// <summary>The last run up the ladder has ended because its fight was left. Whoever looks for it is told.</summary>
    public bool hasLeftRun;

    // ---- Teams ----

    /// <summary>The cards of the team editor in their order, and the chosen one.</summary>
    public List<string> teamCards = [];
    public string teamCard = "";
    /// <summary>Who is chosen before a fight.</summary>
    public string? captain;
    /// <summary>The chosen card, place and arena for a match between players.</summary>
    public string versusCard = "";
    public int versusSlot, versusStage = 1;
    /// <summary>Fighters whom nobody has to own for such a match.</summary>
    public readonly List<string> versusGuests = [];
    /// <summary>Account whose matches are listed.</summary>
    public int historyOf;

    // ---- Upgrades and items ----

    public string upgradesOf = "", arcadeChar = "";
    /// <summary>For whom the items were opened: a skin, and its fighter.</summary>
    public string itemsFor = "", itemsChar = "";
    public int itemsPage;
    /// <summary>The chosen item, and the holder of it that is being looked at.</summary>
    public Item? item;
    /// <summary>The prize that was won last, and whether the inventory shows it first.</summary>
    public Item? prize;
    public bool showsPrize;
    public string wearer = "";

    // ---- Shops ----

    /// <summary>The pool of the next draft, and who was drawn.</summary>
    public string draftPool = "", drafted = "";
    public readonly List<string> draftList = [];
    /// <summary>Stickers that the album has from the beginning.</summary>
    public readonly List<string> freeStickers = [];
    /// <summary>The two fighters that a new player begins with: his choice, and the one he gets besides.</summary>
    public string firstPick = "", firstDraft = "";
    public string directChoice = "";
    public int directTier;
    /// <summary>Who stands in the shop for skins, in which, and who will when it opens next.</summary>
    public string skinShopChar = "", skinShopSkin = "", skinShopFor = "";
    public string awardCategory = "normal";

    // ---- Shows and the map ----

    public int scene, endingScene, stageOfShow, stageSeen;
    /// <summary>The announcer tells the rule of the stage while the doors are closed.</summary>
    public bool needsRuleTold;
    /// <summary>A stage is only looked at, so the announcer is quiet.</summary>
    public bool isMapMute;
}
