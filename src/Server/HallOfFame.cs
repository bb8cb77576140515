namespace Strovia.Server;

/// <summary>Ranks, histories and profiles, as the record screens leaf through them.</summary>
internal static class HallOfFame
{
    private const int TopPage = 10, Window = 8, OwnPage = 5, WorldPage = 10;
    /// <summary>
    /// Matches of others, and players of one fighter, through whom anybody may leaf. To count all would take half a second when there are some
    /// hundred thousand, and everybody else would wait for it.
    /// </summary>
    private const int MostShown = 1000;
    /// <summary>A player's own place is the fourth row of his window. Without one he begins after the ten best, and the game counts from 13.</summary>
    private const int RowsAbove = 3, UnratedOffset = 13;
    private const string Rated = "wins + losses > 0 AND NOT flagged";

    private static readonly HashSet<string> roster = [.. Enumerable.Range(1, Prices.MostStars).SelectMany(DraftPools.Tier)];

    private sealed record Row(long Uid, string Name, long Score);

    /// <summary>A fighter whom a player can have, in whatever skin. Others are invented.</summary>
    public static bool Knows(string fighter) => SpriteSheets.IsFighter(fighter) && roster.Contains(CharInfo.BaseName(fighter));

    /// <summary>Removes ratings of fighters who don't exist, or no longer.</summary>
    public static int Forget(Transaction db)
    {
        string[] unknown = [.. db.All<string>("SELECT DISTINCT name FROM fighterElo").Where(static f => !Knows(f))];
        return unknown.Sum(name => db.Run("DELETE FROM fighterElo WHERE name = @name", new { name }));
    }

    /// <summary>Players in their order, of whom the first has a certain rank. One without a name is known by his number.</summary>
    private static JsonArray Ranking(IEnumerable<Row> rows, int first) => List(rows.Select((row, i) =>
    {
        var entry = new JsonObject { ["user_id"] = row.Uid, ["rank"] = first + i, ["score"] = row.Score };
        if (row.Name != "") entry["user_name"] = row.Name;
        return entry;
    }));

    private static JsonArray List(IEnumerable<JsonObject> entries) => new([.. entries]);
    private static int Pages(int count, int size) => Math.Max(1, (count + size - 1) / size);
    private static int Skip(Call call, int size) => Math.Clamp(call.Number("page", 1) - 1, 0, 1_000_000) * size;

    // ---- Players ----

    public static JsonObject Players(Transaction db, Account player, Call call)
    {
        int total = db.One<int>("SELECT COALESCE(SUM(players), 0) FROM ladder");
        int? own = RankOf(db, player);
        return call["nearby_offset"] == "" ? Best(db, player, total, own) : Nearby(db, call, total, own);
    }

    private static int? RankOf(Transaction db, Account player) => !player.IsRated || player.Flagged ? null : 1 + db.One<int>($"""
        SELECT (SELECT COALESCE(SUM(players), 0) FROM ladder WHERE elo > @Elo) + COUNT(*) FROM account WHERE {Rated} AND elo = @Elo AND uid < @Uid
        """, player);

    private static List<Row> Ranks(Transaction db, int skip, int take) => db.All<Row>($"""
        SELECT uid, name, elo AS score FROM account WHERE {Rated} ORDER BY elo DESC, uid LIMIT @take OFFSET @skip
        """, new { skip, take });

    private static JsonObject Best(Transaction db, Account player, int total, int? own)
    {
        JsonObject answer = Answer.Ok();
        answer["rankings"] = Ranking(Ranks(db, 0, TopPage), 1);
        answer["total_players"] = total;
        if (own != null) (answer["my_rank"], answer["my_score"]) = (own, player.Elo);
        return answer;
    }

    /// <summary>The game counts windows from the player's own, up and down.</summary>
    private static JsonObject Nearby(Transaction db, Call call, int total, int? own)
    {
        int first = own == null ? TopPage : Math.Max(0, own.Value - 1 - RowsAbove);
        int offset = call.Number("nearby_offset") - (own == null ? UnratedOffset : 0), start = (int)Math.Clamp((long)first + offset, 0, total);
        JsonObject answer = Answer.Ok();
        answer["nearby"] = Ranking(Ranks(db, start, Window), start + 1);
        answer["nearby_start_rank"] = start + 1;
        answer["nearby_total_pages"] = Pages(total - first, Window);
        return answer;
    }

    // ---- Players by fighter ----

    /// <summary>Without a fighter: the best player of each.</summary>
    public static JsonObject Fighters(Transaction db, Account player, Call call)
    {
        string fighter = call["char_id"];
        JsonObject answer = Answer.Ok();
        if (fighter == "")
        {
            List<(long Uid, string Name, long Score, string Fighter)> best = db.All<(long, string, long, string)>("""
                WITH fighter (name) AS (
                    SELECT MIN(name) FROM fighterElo
                    UNION ALL SELECT (SELECT MIN(name) FROM fighterElo WHERE name > fighter.name) FROM fighter WHERE fighter.name IS NOT NULL)
                SELECT uid, account.name, e.elo, fighter.name FROM fighter
                JOIN fighterElo e ON e.name = fighter.name AND e.uid = (
                    SELECT uid FROM fighterElo JOIN account USING (uid) WHERE fighterElo.name = fighter.name AND NOT flagged
                    ORDER BY fighterElo.elo DESC, uid LIMIT 1)
                JOIN account USING (uid) ORDER BY 3 DESC, 4
                """);
            JsonArray rankings = Ranking(best.Select(b => new Row(b.Uid, b.Name, b.Score)), 1);
            for (int i = 0; i < best.Count; i++) rankings[i]!["char_id"] = best[i].Fighter;
            answer["rankings"] = rankings;
            answer["total_pages"] = 1;
            return answer;
        }
        const string Fought = "FROM fighterElo JOIN account USING (uid) WHERE fighterElo.name = @fighter AND NOT flagged";
        int total = db.One<int>($"SELECT COUNT(*) FROM (SELECT 1 {Fought} LIMIT @MostShown)", new { fighter, MostShown });
        int skip = Math.Min(Skip(call, Window), total);
        answer["rankings"] = Ranking(db.All<Row>(
            $"SELECT uid, account.name AS name, fighterElo.elo AS score {Fought} ORDER BY fighterElo.elo DESC, uid LIMIT @Window OFFSET @skip",
            new { fighter, Window, skip }), skip + 1);
        answer["total_pages"] = Pages(total, Window);
        return answer;
    }

    // ---- Matches ----

    private sealed record Played(long Winner, long Loser, string? WinnerName, string? LoserName, long WinnerChange, long LoserChange, long WinnerElo,
        long LoserElo, string WinnerTeam, string LoserTeam, long Ended);

    /// <param name="ratedADay">Matches of the same two that may move points in a day; null when all do.</param>
    public static JsonObject History(Transaction db, Account player, Call call, int? ratedADay)
    {
        bool isWorld = call["scope"] == "world";
        long uid = call.Uid("user_id") is > 0 and var other ? other : player.Uid;
        int size = isWorld ? WorldPage : OwnPage;
        string which = isWorld ? "+winner > 0" : "(winner = @uid OR loser = @uid)";             // with a plus, it looks for the newest and not for winners
        int total = db.One<int>($"SELECT COUNT(*) FROM (SELECT 1 FROM match WHERE {which} LIMIT @most)", new { uid, most = isWorld ? MostShown : -1 });
        JsonObject answer = Answer.Ok();
        answer["total_pages"] = Pages(total, size);
        answer["rated_a_day"] = ratedADay;
        answer["matches"] = List(db.All<Played>($"""
            SELECT winner, loser, w.name AS winnerName, l.name AS loserName, winnerChange, loserChange, winnerElo, loserElo, winnerTeam, loserTeam, ended FROM match
            LEFT JOIN account w ON w.uid = winner LEFT JOIN account l ON l.uid = loser
            WHERE {which} ORDER BY ended DESC, id LIMIT @size OFFSET @skip
            """, new { uid, size, skip = Math.Min(Skip(call, size), total) }).Select(Show));
        return answer;
    }

    private static JsonObject Show(Played match)
    {
        var shown = new JsonObject
        {
            ["winner_id"] = match.Winner, ["loser_id"] = match.Loser,
            ["winner_elo_change"] = match.WinnerChange, ["loser_elo_change"] = match.LoserChange,
            ["winner_new_elo"] = match.WinnerElo, ["loser_new_elo"] = match.LoserElo,
            ["winner_char_data"] = Team(match.WinnerTeam), ["loser_char_data"] = Team(match.LoserTeam),
            ["inserted_at"] = DateTimeOffset.FromUnixTimeSeconds(match.Ended).ToString("yyyy-MM-ddTHH:mm:ss", CultureInfo.InvariantCulture),
        };
        if (!string.IsNullOrEmpty(match.WinnerName)) shown["winner_name"] = match.WinnerName;
        if (!string.IsNullOrEmpty(match.LoserName)) shown["loser_name"] = match.LoserName;
        return shown;
    }

    private static JsonObject Team(string ratings) =>
        new(JsonNode.Parse(ratings)!.AsObject().Where(static f => Knows(f.Key)).Select(static f => KeyValuePair.Create(f.Key, f.Value?.DeepClone())));

    public static JsonObject Profile(Transaction db, Account player, Call call)
    {
        if (Accounts.Find(db, call.Uid("user_id") is > 0 and var other ? other : player.Uid) is not { } shown) return Answer.No("account_not_found");
        var (fighter, elo) = db.One<(string?, long)>("SELECT name, elo FROM fighterElo WHERE uid = @Uid ORDER BY elo DESC, name LIMIT 1", shown);
        JsonObject answer = Answer.Ok();
        answer["name"] = shown.Name;
        answer["current_elo"] = shown.Elo;
        answer["highest_elo"] = shown.BestElo;
        answer["world_rank"] = RankOf(db, shown)?.ToString(CultureInfo.InvariantCulture) ?? "-";
        answer["wins"] = shown.Wins;
        answer["losses"] = shown.Losses;
        answer["top_fighter"] = fighter ?? "";
        answer["top_fighter_elo"] = elo;
        return answer;
    }
}
