using System.Text.Json;
using System.Text.Json.Nodes;
using Strovia.Game.core;

namespace Strovia.Server;

/// <summary>Players' own records. Each device sends its copy and gets the best of all of them.</summary>
internal sealed class RecordBook(Accounts accounts)
{
    private const int DaySeconds = 86400, TopAccountLevel = 20, TopFighterLevel = 22;
    private static readonly string[] firstFighters = ["initDraft1", "initDraft2", "winDraft1", "winDraft2"];

    public JsonObject Sync(Transaction db, Call call)
    {
        if (Accounts.Find(db, call.Uid("uid")) is not { } player) return Answer.No("account_not_found");
        if (!Accounts.Knows(player, Accounts.Unveil(call["password"]))) return Answer.No("wrong_password");
        Take(player, call["record"]);
        player.Save(db);
        if (call["locale"] is { Length: > 0 and < 10 } locale) db.Run("UPDATE account SET locale = @locale WHERE uid = @Uid", new { player.Uid, locale });
        CountClicks(db, call["HLClickCounter"]);
        JsonObject answer = Answer.Ok();
        answer["is_hacker"] = player.Flagged;
        answer["age"] = (int)((accounts.Now - player.Made) / DaySeconds);
        answer["record"] = player.Record;
        return answer;
    }

    /// <summary>A record that belongs to somebody else, or can't be read, changes nothing.</summary>
    private static void Take(Player player, string sent)
    {
        if (sent == "") return;
        FileBasedPrefsSaveFileModel theirs = FileBasedPrefs.tempModelFromString(sent);
        if ((string)theirs.GetValueFromKey("uid", "") != player.Uid.ToString()) return;
        FileBasedPrefsSaveFileModel best = player.Record == "" ? theirs : RecordMerge.Best(FileBasedPrefs.tempModelFromString(player.Record), theirs);
        player.Record = FileBasedPrefs.ToText(best);
        player.Name = Accounts.Clean((string)best.GetValueFromKey("playerName", player.Name));
        player.CoinsAdded = Math.Max(0, (int)best.GetValueFromKey("coinsAdded", 0));
        player.CoinsUsed = Math.Max(0, (int)best.GetValueFromKey("coinsUsed", 0));
        player.Flagged |= IsImpossible(best);
    }

    /// <summary>Levels that the game doesn't have.</summary>
    private static bool IsImpossible(FileBasedPrefsSaveFileModel record) =>
        record.IntData.Exists(i => i.K == "acctLV" && i.V > TopAccountLevel || i.K.StartsWith("MCR_", StringComparison.Ordinal) && i.V > TopFighterLevel);

    /// <summary>The fighters that every player begins with were drawn on his device.</summary>
    public static IEnumerable<string> FirstFighters(string record)
    {
        if (record == "") return [];
        FileBasedPrefsSaveFileModel model = FileBasedPrefs.tempModelFromString(record);
        return firstFighters.Select(key => (string)model.GetValueFromKey(key, "")).Where(id => !string.IsNullOrEmpty(id));
    }

    private static void CountClicks(Transaction db, string json)
    {
        try
        {
            if (JsonNode.Parse(json == "" ? "{}" : json) is not JsonObject clicks) return;
            foreach ((string name, JsonNode? count) in clicks.Where(c => c.Key.Length < 200).Take(1000))
                if (count is JsonValue value && value.TryGetValue(out int n) && n > 0)
                    db.Run("INSERT INTO click VALUES (@name, @n) ON CONFLICT DO UPDATE SET count = count + @n", new { name, n });
        }
        catch (JsonException)
        {
            // Counts are no reason to refuse a record.
        }
    }
}
