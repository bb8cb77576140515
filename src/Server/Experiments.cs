using System.Text.Json.Nodes;

namespace Strovia.Server;

/// <summary>Counts what players of each variant do in a day, and nothing about who it was. A month later it is forgotten.</summary>
internal sealed class Experiments(Accounts accounts)
{
    private const int MostEvents = 200, LongestText = 60, MostKindsADay = 2000, DaysKept = 30;

    public JsonObject Log(Transaction db, Account player, Call call)
    {
        if (call.Json["events"] is not JsonArray events) return Answer.Error("no_events");
        bool isFull = db.One<int>("SELECT COUNT(*) FROM event WHERE day = @Today", accounts) >= MostKindsADay;      // their names come from strangers
        foreach (JsonObject e in events.OfType<JsonObject>().Take(MostEvents))
        {
            string Text(string member) => e[member]?.ToString() is { Length: <= LongestText } text ? text : "";
            var kind = new
            {
                accounts.Today, experiment = Text("experiment_key"), variant = Text("ab_group"), name = Text("event_name"), version = Text("game_version"),
            };
            bool isKnown = db.Run("""
                UPDATE event SET count = count + 1
                WHERE day = @Today AND experiment = @experiment AND variant = @variant AND name = @name AND version = @version
                """, kind) > 0;
            if (!isKnown && !isFull) db.Run("INSERT INTO event VALUES (@Today, @experiment, @variant, @name, @version, 1)", kind);
        }
        return Answer.Ok();
    }

    public int Forget(Transaction db) => db.Run("DELETE FROM event WHERE day < @old", new { old = accounts.Today - DaysKept });
}
