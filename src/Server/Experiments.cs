using System.Text.Json.Nodes;

namespace Strovia.Server;

/// <summary>Counts what players of each variant do.</summary>
internal sealed class Experiments(Accounts accounts)
{
    private const int MostEvents = 200, LongestText = 200, MostKinds = 50_000;

    public JsonObject Log(Transaction db, Account player, Call call)
    {
        if (call.Json["events"] is not JsonArray events) return Answer.Error("no_events");
        if (db.One<int>("SELECT COUNT(*) FROM event") >= MostKinds) return Answer.Ok();         // their names come from strangers
        foreach (JsonObject e in events.OfType<JsonObject>().Take(MostEvents))
        {
            string Text(string member) => e[member]?.ToString() is { Length: <= LongestText } text ? text : "";
            db.Run("""
                INSERT INTO event VALUES (@experiment, @variant, @name, @version, @device, 1, @now)
                ON CONFLICT DO UPDATE SET count = count + 1, last = @now
                """, new
            {
                experiment = Text("experiment_key"), variant = Text("ab_group"), name = Text("event_name"), version = Text("game_version"),
                device = Text("device_id"), now = accounts.Now,
            });
        }
        return Answer.Ok();
    }
}
