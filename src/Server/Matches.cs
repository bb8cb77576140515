namespace Strovia.Server;

/// <summary>
/// Matches between two players. Each reports for himself, and nobody can say alone that he has won: a victory counts when the loser admits it,
/// or when the referee saw him leave while the other stayed. Else nobody has won. Who played is known from the beginning: a report can't bring
/// in anybody else.
/// </summary>
/// <param name="isForStrangers">One of them may have many accounts. Friends may play each other for points all day.</param>
internal sealed class Matches(Accounts accounts, Referee referee, bool isForStrangers)
{
    /// <summary>Seconds in which nobody can fell three fighters: three entrances and falls take half a minute alone.</summary>
    internal const int ShortestMatch = 25;
    /// <summary>Matches of the same two that move their ratings in a day, on a server for strangers.</summary>
    private const int MatchesADay = 3;
    /// <summary>Nobody rises above this rating by beating newcomers, on such a server.</summary>
    private const int MostByNewcomers = 1300;

    /// <summary>Seconds. Nobody puts off the end of a match that the other has reported for longer than the second number.</summary>
    private const int Patience = 60, MostPatience = 900;
    private const int MostFighters = 3, Strength = 32;

    private sealed class Match
    {
        public string Id { get; init; } = "";
        public long First { get; init; }
        public long? Second { get; init; }
        public long? FirstSays { get; init; }
        public long? SecondSays { get; init; }
        public string FirstFighters { get; init; } = "";
        public string SecondFighters { get; init; } = "";
        /// <summary>When there were two.</summary>
        public long Begun { get; init; }
        /// <summary>When the first of them told how it went, or left: he may play the next before the other tells of it.</summary>
        public long? Said { get; init; }
        /// <summary>What the referee has seen: 0 when both were there, and whom the other has left before the end. Null for nothing.</summary>
        public long? Seen { get; init; }
        public long? Ended { get; init; }
    }

    public int? RatedADay => isForStrangers ? MatchesADay : null;

    private static Match? Find(Transaction db, string id) => db.One<Match>("SELECT * FROM match WHERE id = @id", new { id });

    /// <summary>
    /// Everybody in a room hears the name of its match, and more than one may say that he plays the first of them. Then each has a match of that name
    /// with him, and the one counts whose two players name each other.
    /// </summary>
    /// <param name="opponent">Whom the player names, or 0.</param>
    private static Match? Find(Transaction db, string name, long player, long opponent) => !Guid.TryParse(name, out _) ? null : db.One<Match>("""
        SELECT * FROM match WHERE id BETWEEN @name AND @name || '~' AND @player IN (first, second) ORDER BY @opponent IN (first, second) DESC LIMIT 1
        """, new { name, player, opponent });

    /// <summary>
    /// Both players report the beginning: only then have they played each other. While they fight they say it again and again, so that
    /// nobody can win by claiming it early. Whoever only comes when the other has told how it went hasn't played.
    /// </summary>
    public JsonObject Start(Transaction db, Account player, Call call)
    {
        if (!Guid.TryParse(call["match_id"], out Guid guid)) return Answer.No("match_id");
        string id = guid.ToString();
        long now = accounts.Now;
        if (Find(db, id, player.Uid, 0) == null)
        {
            Match? opened = Find(db, id);
            if (opened?.FirstSays != null) return Answer.No("match_full");
            db.Run("DELETE FROM match WHERE second IS NULL AND first = @Uid", player);
            var (own, first, second) = opened == null ? (id, player.Uid, (long?)null) : ($"{id} {player.Uid}", opened.First, player.Uid);
            db.Run("INSERT INTO match (id, first, second, begun, started) VALUES (@own, @first, @second, @now, @now)", new { own, first, second, now });
        }
        db.Run("""
            UPDATE match SET started = @now WHERE id BETWEEN @id AND @id || '~' AND ended IS NULL
                AND (first = @Uid AND firstSays IS NULL OR second = @Uid AND secondSays IS NULL)
            """, new { id, player.Uid, now });
        if (Find(db, id, player.Uid, 0) is { Second: not null, Ended: null } match) Look(db, match);
        return Answer.Ok();
    }

    /// <summary>The match is over. Who has left it, the referee knows better.</summary>
    public JsonObject Left(Transaction db, Account player, Call call)
    {
        if (Find(db, call["match_id"], player.Uid, call.Uid("oppID")) is not { Second: not null, Ended: null } match) return Answer.No("match_id");
        Look(db, match);
        return Answer.Ok();
    }

    // ---- Results ----

    /// <summary>Games ask in two ways how it has changed their ratings, with and without their fighters.</summary>
    public JsonObject Submit(Transaction db, Account player, Call call)
    {
        if (Take(db, player, call) is not var (winner, loser)) return Answer.No("match_id");
        JsonObject answer = Answer.Ok();
        if (winner == player.Uid && Find(db, $"{call.Json["match_id"]}", winner, loser) is { Ended: not null } match && IsTooShort(match)) answer["too_short"] = true;
        foreach ((string side, long uid) in (IEnumerable<(string, long)>)[("winner", winner), ("loser", loser)])
        {
            answer[$"new_{side}_elo"] = Accounts.Find(db, uid)?.Elo ?? 0;
            answer[side + "_char_elos"] = Elos(db, uid, Team(call, side));
        }
        return answer;
    }

    private static long Named(Call call, string side) => call.Json[side + "_id"] is JsonValue value && value.TryGetValue(out long uid) ? uid : 0;

    private static string[] Team(Call call, string side) => call.Json[side + "_chars"] is JsonArray team
        ? [.. team.Select(f => f?.ToString() ?? "").Where(HallOfFame.Knows).Distinct().Take(MostFighters)] : [];

    /// <summary>
    /// Each says who won, and who fought. About his own fighters each has the last word, and he can only lose to the one whom he names. His word is kept
    /// however early it seems to come: the other may have reported the beginning late.
    /// </summary>
    /// <returns>Winner and loser as the sender sees it; null when it isn't his match.</returns>
    private (long Winner, long Loser)? Take(Transaction db, Account player, Call call)
    {
        string name = call.Json["match_id"]?.ToString() ?? "";
        long winner = Named(call, "winner"), loser = Named(call, "loser");
        bool hasWon = winner == player.Uid;
        if (hasWon == (loser == player.Uid) || Find(db, name, player.Uid, hasWon ? loser : winner) is not { Id: var id } match) return null;
        db.Run("DELETE FROM match WHERE id BETWEEN @name AND @name || '~' AND id <> @id AND ended IS NULL AND @Uid IN (first, second)",
            new { name, id, player.Uid });
        if (match.Ended != null) return (winner, loser);
        if (match.Second != null) Look(db, match);
        (string side, string otherSide) = match.First == player.Uid ? ("first", "second") : ("second", "first");
        string winners = string.Join(',', Team(call, "winner")), losers = string.Join(',', Team(call, "loser"));
        (string own, string others) = hasWon ? (winners, losers) : (losers, winners);
        db.Run($"""
            UPDATE match SET said = COALESCE(said, @now), {side}Says = @winner, {side}Fighters = IIF(@own = '', {side}Fighters, @own),
                {otherSide}Fighters = IIF({otherSide}Fighters = '', @others, {otherSide}Fighters) WHERE id = @id
            """, new { winner, own, others, id, now = accounts.Now });
        if (match.Second == null) return null;
        Judge(db, Find(db, id)!, isLate: false);
        return (winner, loser);
    }

    /// <summary>Keeps what the referee has seen by now. Whoever has told how it went may go.</summary>
    private void Look(Transaction db, Match match)
    {
        long first = match.First, second = match.Second!.Value;
        long? firstLeft = match.FirstSays == null ? referee.WhenLeft(first, second, match.Begun) : null;
        long? secondLeft = match.SecondSays == null ? referee.WhenLeft(second, first, match.Begun) : null;
        long? seen = match.Seen > 0 ? match.Seen : firstLeft != null ? second : secondLeft != null ? first
            : match.Seen == 0 || referee.SeesTogether(first, second, match.Begun) ? 0 : null;
        if (seen != match.Seen)
            db.Run("UPDATE match SET seen = @seen, said = COALESCE(said, @end) WHERE id = @Id", new { seen, end = firstLeft ?? secondLeft, match.Id });
    }

    /// <summary>
    /// Ends some matches of which nothing more will be heard, and forgets those of which nothing was heard at all. However many are open, it only looks
    /// at those whose time has come: the database has to be told by which index.
    /// </summary>
    /// <returns>Whether there may be more.</returns>
    public bool Settle(Transaction db)
    {
        const int AtOnce = 20;
        long now = accounts.Now;
        var times = new { old = now - Patience, longAgo = now - MostPatience, yesterday = now - 86400, AtOnce };
        referee.Forget();
        List<Match> late = db.All<Match>("""
            SELECT * FROM match INDEXED BY matchSaid
            WHERE ended IS NULL AND second IS NOT NULL AND said < @old AND (started < @old OR said < @longAgo) LIMIT @AtOnce
            """, times);
        foreach (Match match in late)
        {
            Look(db, match);                                    // a server of another region may have told later than the players
            Judge(db, Find(db, match.Id)!, isLate: true);
        }
        if (late.Count == AtOnce) return true;
        db.Run("DELETE FROM match INDEXED BY matchOpen WHERE ended IS NULL AND started < @longAgo", times);
        db.Run("DELETE FROM match WHERE (winner IS NULL OR winner < 0) AND ended < @yesterday", times);
        return false;
    }

    private void Judge(Transaction db, Match match, bool isLate)
    {
        if (WhoHasWon(match, isLate) is not { } winner || (!isLate && HasOthers(db, match, winner))) return;
        if (winner == 0) db.Run("UPDATE match SET ended = @now WHERE id = @Id", new { now = accounts.Now, match.Id });
        else if (HasWonAnother(db, match, winner)) db.Run("DELETE FROM match WHERE id = @Id", match);
        else Rate(db, match, winner, winner == match.First ? match.Second!.Value : match.First);
    }

    /// <summary>Nobody, 0, has won as far as only he says so.</summary>
    /// <param name="isLate">Nothing more will be heard of it.</param>
    /// <returns>Null as long as more may be heard.</returns>
    private static long? WhoHasWon(Match match, bool isLate)
    {
        bool hasFirstLost = match.FirstSays == match.Second, hasSecondLost = match.SecondSays == match.First;
        return hasFirstLost != hasSecondLost ? hasFirstLost ? match.Second : match.First
            : match.Seen > 0 ? match.Seen : isLate || (match.FirstSays != null && match.SecondSays != null) ? 0 : null;
    }

    /// <summary>Somebody else says too that he plays the winner in this match. Who does, the winner says: <see cref="Take"/> forgets the others then.</summary>
    private static bool HasOthers(Transaction db, Match match, long winner) => db.One<int?>("""
        SELECT 1 FROM match
        WHERE id BETWEEN @name AND @name || '~' AND id <> @Id AND second IS NOT NULL AND ended IS NULL AND @winner IN (first, second) LIMIT 1
        """, new { name = match.Id.Split(' ')[0], match.Id, winner }) != null;

    /// <summary>
    /// Nobody wins two matches for points when the second began before the first could be over. Else strangers could open thousands, and end them one after
    /// the other. However late somebody tells how his last one went, the next one counts.
    /// </summary>
    private bool HasWonAnother(Transaction db, Match match, long winner) => isForStrangers && !IsTooShort(match) && db.One<int?>("""
        SELECT 1 FROM match
        WHERE winner = @winner AND winnerChange > 0 AND ended > @Begun - @ShortestMatch AND ABS(begun - @Begun) < @ShortestMatch LIMIT 1
        """, new { winner, match.Begun, ShortestMatch }) != null;

    // ---- Ratings ----

    /// <summary>
    /// Whoever leaves at once loses, but among strangers nobody gets anything for it: else two accounts of one person could do that all day.
    /// </summary>
    private bool IsTooShort(Match match) => isForStrangers && (match.Said ?? accounts.Now) - match.Begun < ShortestMatch;

    private void Rate(Transaction db, Match match, long winnerId, long loserId)
    {
        if (Accounts.Find(db, winnerId) is not { } winner || Accounts.Find(db, loserId) is not { } loser)
        {
            db.Run("DELETE FROM match WHERE id = @Id", match);
            return;
        }
        bool movesPoints = match.Seen != null && (!isForStrangers || MayMovePoints(db, winnerId, loserId));
        int most = isForStrangers && IsNew(db, loserId, winnerId) ? MostByNewcomers : int.MaxValue;
        int change = Change(winner.Elo, loser.Elo), gain = movesPoints && !IsTooShort(match) && winner.Elo < most ? change : 0, loss = movesPoints ? change : 0;
        winner.Elo += gain;
        winner.BestElo = Math.Max(winner.BestElo, winner.Elo);
        winner.Wins++;
        loser.Elo -= loss;
        loser.Losses++;
        winner.Save(db);
        loser.Save(db);
        (string mine, string theirs) = winnerId == match.First ? (match.FirstFighters, match.SecondFighters) : (match.SecondFighters, match.FirstFighters);
        (string winnerTeam, string loserTeam) = RateFighters(db, winnerId, Split(mine), gain > 0 ? most : 0, loserId, Split(theirs), loss > 0);
        db.Run("""
            UPDATE match SET ended = @now, winner = @winnerId, loser = @loserId, winnerChange = @gain, loserChange = -@loss,
                winnerElo = @winnerElo, loserElo = @loserElo, winnerTeam = @winnerTeam, loserTeam = @loserTeam WHERE id = @Id
            """, new { now = accounts.Now, winnerId, loserId, gain, loss, winnerElo = winner.Elo, loserElo = loser.Elo, winnerTeam, loserTeam, match.Id });
    }

    /// <summary>Only the first matches that the same two play in a day do.</summary>
    private bool MayMovePoints(Transaction db, long one, long other) => db.One<int>("""
        SELECT COUNT(*) FROM match
        WHERE winner IN (@one, -@one, @other, -@other) AND loser IN (@one, -@one, @other, -@other) AND ended > @yesterday AND loserChange < 0
        """, new { one, other, yesterday = accounts.Now - 86400 }) < MatchesADay;

    /// <summary>Whoever hadn't won points yesterday may be somebody's own new account. What such accounts win from each other today makes them nobody who counts.</summary>
    private bool IsNew(Transaction db, long player, long winner) => db.One<int?>(
        "SELECT 1 FROM match WHERE winner = @player AND loser <> @winner AND loserChange < 0 AND ended < @yesterday LIMIT 1",
        new { player, winner, yesterday = accounts.Now - 86400 }) == null;

    private static string[] Split(string team) => team.Split(',', StringSplitOptions.RemoveEmptyEntries);

    /// <summary>A surprise brings much, and an expected win little or nothing: else somebody would climb for ever by beating newcomers.</summary>
    private static int Change(double winner, double loser) => (int)Math.Round(Strength * (1 - 1 / (1 + Math.Pow(10, (loser - winner) / 400))));

    /// <summary>Each fighter is rated against the other team as a whole. Returns both teams with their new ratings.</summary>
    /// <param name="most">The winners rise from below this rating only.</param>
    private static (string Winner, string Loser) RateFighters(Transaction db, long winner, string[] winners, int most, long loser, string[] losers, bool fall)
    {
        Dictionary<string, int> up = winners.ToDictionary(f => f, f => Elo(db, winner, f)), down = losers.ToDictionary(f => f, f => Elo(db, loser, f));
        double strong = up.Values.DefaultIfEmpty(Accounts.FirstElo).Average(), weak = down.Values.DefaultIfEmpty(Accounts.FirstElo).Average();
        foreach (string f in winners.Where(f => up[f] < most)) Keep(db, winner, f, up[f] += Change(up[f], weak));
        if (fall) foreach (string f in losers) Keep(db, loser, f, down[f] -= Change(strong, down[f]));
        return (System.Text.Json.JsonSerializer.Serialize(up), System.Text.Json.JsonSerializer.Serialize(down));
    }

    private static int Elo(Transaction db, long uid, string name) =>
        db.One<int?>("SELECT elo FROM fighterElo WHERE uid = @uid AND name = @name", new { uid, name }) ?? Accounts.FirstElo;

    private static void Keep(Transaction db, long uid, string name, int elo) =>
        db.Run("INSERT INTO fighterElo VALUES (@uid, @name, @elo) ON CONFLICT DO UPDATE SET elo = @elo", new { uid, name, elo });

    private static JsonObject Elos(Transaction db, long uid, string[] team) => new(team.Select(f => KeyValuePair.Create(f, (JsonNode?)Elo(db, uid, f))));
}
