namespace Strovia.Game.economy;

public partial class uiCharDraft
{
    private const string SpecialDrafts = "rareDraft";

    /// <summary>Who can be drawn, by the kind of draft; all special drafts share a pool.</summary>
    private static readonly Dictionary<string, string[]> pools = new()
    {
        ["winDraft1"] =
        [
            "Joe", "Scarlett", "Rusty", "Simon", "Gladius", "Executor", "RatKing", "Clementine", "Jennifer", "Willow", "Araknis",
            "Pauline", "Otus",
        ],
        ["winDraft2"] =
        [
            "Joe", "Scarlett", "Simon", "Jennifer", "Rusty", "Willow", "Gladius", "Executor", "Clementine", "Araknis", "Pauline", "Otus",
            "RatKing", "Benny", "Duberry", "Hanger", "Hamlet",
        ],
        ["winDraft3"] =
        [
            "Shishima", "Angelica", "Steve", "Vudad", "Paul", "Charlotte", "Contestant", "RatKing", "Clementine", "Jennifer", "Araknis",
            "Pauline", "Otus", "Betty", "Sifu", "Salt", "Duberry", "Hanger", "Bild", "Revoduva", "Daisy", "Bouncer", "April", "Hamlet",
            "McDoogle", "Alpha",
        ],
        ["winDraft4"] =
        [
            "Shishima", "Angelica", "Steve", "Vudad", "Paul", "Charlotte", "Contestant", "Araknis", "Pauline", "Otus", "Betty", "Sifu",
            "Duberry", "Hanger", "Bild", "Salt", "Revoduva", "Daisy", "Bouncer", "April", "Hamlet", "McDoogle", "Alpha", "Redoz",
            "Damien",
        ],
        ["winDraft5"] =
        [
            "Betty", "Sifu", "Duberry", "Hanger", "Bild", "Salt", "Revoduva", "Daisy", "Bouncer", "April", "Hamlet", "Supervisor", "Gou",
            "Slither", "Polar", "Messenger", "Buffy", "Damien", "Davoz", "Balor", "Rizadizuz",
        ],
        ["valueDraft"] =
        [
            "Shishima", "Charlotte", "Steve", "Vudad", "Flint", "Paul", "Angelica", "Zambar", "Pauline", "Gladius", "Otus", "Araknis",
            "Executor", "Scarlett", "Clementine", "RatKing", "Jennifer", "Willow", "Rusty", "Benny", "Simon", "Joe", "Sifu", "Betty",
            "Prawn",
        ],
        [SpecialDrafts] =
        [
            "Duberry", "Bild", "Gou", "Salt", "Hamlet", "Slither", "Revoduva", "Polar", "Hanger", "April", "Supervisor", "Daisy",
            "Bouncer", "Messenger", "Buffy", "McDoogle", "Damien", "Alpha", "Redoz", "Davoz", "Balor", "Nameless", "Rizadizuz",
            "Obsidion", "Shadow", "Emperor", "Queen", "OBoy", "Raven", "Bison", "Hammer",
        ],
    };

    /// <summary>The kind of the next draft, and its pool.</summary>
    public static string poolID = "";
    public static readonly List<string> list = [];

    public static void SetDraftList(string pool)
    {
        poolID = pool;
        list.Clear();
        string key = pool.StartsWith(SpecialDrafts, StringComparison.Ordinal) ? SpecialDrafts : pool;
        if (pools.TryGetValue(key, out string[] fighters)) list.AddRange(fighters);
    }

    /// <summary>Draws without the server; somebody whom the player has already gets one more chance to be somebody else.</summary>
    public static string GetLocalDraft(string pool)
    {
        SetDraftList(pool);
        string drawn = list[Common.RndReal(list.Count)];
        if (Global.charList.Contains(drawn)) drawn = list[Common.RndReal(list.Count)];
        Services.Log.Line("draftChar=" + drawn);
        return drawn;
    }
}
