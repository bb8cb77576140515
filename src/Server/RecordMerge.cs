using System.Text.Json;
using System.Text.Json.Nodes;
using Strovia.Game.core;

namespace Strovia.Server;

/// <summary>
/// Makes one record of two. Numbers only ever grow, so the greater is the newer. Texts that carry a time are as new as that says; of the
/// others the one that comes in counts, unless it is an empty list.
/// </summary>
internal static class RecordMerge
{
    private const string Time = "_setTime", Fighters = "MyCharRecords_Obj", Experience = "acctXP", Level = "acctLV";

    public static FileBasedPrefsSaveFileModel Best(FileBasedPrefsSaveFileModel kept, FileBasedPrefsSaveFileModel sent)
    {
        var best = new FileBasedPrefsSaveFileModel();
        foreach (var i in kept.IntData.Concat(sent.IntData)) best.UpdateOrAddData(i.K, Math.Max(i.V, (int)best.GetValueFromKey(i.K, int.MinValue)));
        foreach (var f in kept.FloatData.Concat(sent.FloatData)) best.UpdateOrAddData(f.K, Math.Max(f.V, (float)best.GetValueFromKey(f.K, float.MinValue)));
        foreach (var b in kept.BoolData.Concat(sent.BoolData)) best.UpdateOrAddData(b.K, b.V || (bool)best.GetValueFromKey(b.K, false));
        foreach (var s in kept.StringData) best.UpdateOrAddData(s.K, s.V);
        foreach (var s in sent.StringData) best.UpdateOrAddData(s.K, Text(s.K, s.V, kept, sent));
        return best;
    }

    private static string Text(string key, string sent, FileBasedPrefsSaveFileModel keptRecord, FileBasedPrefsSaveFileModel sentRecord)
    {
        if (!keptRecord.HasKeyFromObject(key, "")) return sent;
        string kept = (string)keptRecord.GetValueFromKey(key, "");
        if (key.EndsWith(Time, StringComparison.Ordinal)) return string.CompareOrdinal(sent, kept) > 0 ? sent : kept;
        bool isNewer = string.CompareOrdinal(TimeOf(key, sentRecord), TimeOf(key, keptRecord)) >= 0;
        return key switch
        {
            Fighters => isNewer ? BestFighters(kept, sent) : BestFighters(sent, kept),
            Experience when LevelOf(sentRecord) != LevelOf(keptRecord) => LevelOf(sentRecord) > LevelOf(keptRecord) ? sent : kept,
            _ => isNewer && sent is not ("[]" or "{}") ? sent : kept,
        };
    }

    private static string TimeOf(string key, FileBasedPrefsSaveFileModel record) => (string)record.GetValueFromKey(key + Time, "");
    private static int LevelOf(FileBasedPrefsSaveFileModel record) => (int)record.GetValueFromKey(Level, 0);

    /// <summary>How points were spent is as in the newer one; nobody loses a level.</summary>
    private static string BestFighters(string older, string newer)
    {
        if (Parse(older) is not { } old) return newer;
        if (Parse(newer) is not { } best) return older;
        foreach ((string name, JsonNode? was) in old)
        {
            if (best[name] is not JsonObject now) best[name] = was?.DeepClone();
            else if (was is JsonObject && LevelOf(was) > LevelOf(now)) (now["lv"], now["xp"]) = (was["lv"]?.DeepClone(), was["xp"]?.DeepClone());
        }
        return best.ToJsonString();
    }

    private static int LevelOf(JsonNode fighter) => fighter["lv"] is JsonValue value && value.TryGetValue(out int level) ? level : 0;

    private static JsonObject? Parse(string text)
    {
        try { return JsonNode.Parse(text) as JsonObject; }
        catch (JsonException) { return null; }
    }
}
