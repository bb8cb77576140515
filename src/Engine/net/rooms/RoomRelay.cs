using System.Text.Json;
using System.Text.Json.Nodes;

namespace Strovia.Engine;

/// <summary>
/// The room service itself: it knows the rooms and who is in them, and relays messages. Players know each other only through it, so it adds the
/// sender to each message, and nobody reaches a room without being in it. Thread-safe.
/// </summary>
public sealed class RoomRelay
{
    public const int LargestMessage = 12 << 10, MostPlayers = 30;
    private const int LongestText = 100, MostProperties = 16, MostBytes = 500, LongestTrip = 10_000;

    /// <summary>
    /// Rate limits against guessing the short codes of rooms, counted over ten minutes. An account may be wrong MostWrong times, over all rooms.
    /// Once a room has had ManyWrong wrong codes, as from somebody with many accounts, each account has only MostWrongThen tries there. After
    /// MostFromAddress from one address, nobody else from there gets in. Friends elsewhere can still enter.
    /// </summary>
    private const int MostWrong = 10, ManyWrong = 30, MostWrongThen = 2, MostFromAddress = 60;
    /// <summary>Bytes of room lists sent per second. With many viewers and many rooms, updates come less often.</summary>
    private const double ListsPerSecond = 10e6;
    private static readonly TimeSpan memory = TimeSpan.FromMinutes(10);
    /// <summary>Silence after which a client counts as cut off, and the time after its return in which it can't blame others for leaving.</summary>
    private static readonly TimeSpan silence = TimeSpan.FromSeconds(3), pardon = TimeSpan.FromSeconds(5);

    /// <summary>Guards rooms, visitors and lists. Messages within a room take only that room's own lock.</summary>
    private readonly Lock gate = new();
    private readonly Dictionary<string, OpenRoom> rooms = [];
    private readonly HashSet<Visitor> visitors = [];
    /// <summary>Cache of the room lists as they were sent last. Newcomers get the same until the next update.</summary>
    private readonly Dictionary<string, RoomMessage> lists = [];
    private readonly HashSet<string> changedLobbies = [];
    private readonly TimeProvider clock;
    private readonly TimeSpan restBetweenLists;
    private readonly IRoomWitness[] witnesses;
    /// <summary>How many connections of each account are in rooms.</summary>
    private readonly Dictionary<string, int> playing = [];
    private readonly List<(long When, string Account, string Address, string Room)> wrongCodes = [];
    private bool areListsDue;
    private double lastLists;

    /// <param name="restBetweenLists">Minimum time between two updates of a lobby's room list.</param>
    public RoomRelay(TimeProvider? time = null, TimeSpan restBetweenLists = default, params IRoomWitness[] witnesses) =>
        (clock, this.restBetweenLists, this.witnesses) = (time ?? TimeProvider.System, restBetweenLists, witnesses);

    /// <param name="send">Sends a message to this client. It must return at once and not call back.</param>
    /// <param name="account">The account, which may have several connections.</param>
    /// <param name="address">The IP address, which many may share; empty for this computer.</param>
    public Visitor Enter(Action<RoomMessage> send, string account = "", string address = "")
    {
        var visitor = new Visitor(this, send, account, address);
        lock (gate) visitors.Add(visitor);
        return visitor;
    }

    private TimeSpan Since(long time) => clock.GetElapsedTime(time);

    /// <summary>Number of accounts in rooms, however many connections each has.</summary>
    public int Playing
    {
        get
        {
            lock (gate) return playing.Count;
        }
    }

    /// <summary>A player who has opened a room that still has a free place.</summary>
    public readonly record struct Waiting(string Account, string Name, int Rating, string Lobby, string Room);

    /// <summary>Everybody who waits in a room; empty when there are more rooms than that, since an opponent is easily found then.</summary>
    public IReadOnlyList<Waiting> WhoWaits(int mostRooms)
    {
        lock (gate)
            return rooms.Count > mostRooms ? [] : [.. rooms.Values.Where(static r => r.Host != null && r.Info.PlayerCount < r.MaxPlayers)
                .Select(static r => new Waiting(r.Host!.Account, r.Info.Text("name"), r.Info.Number("rating"), r.Lobby, r.Name))];
    }

    /// <summary>State of a client's connection. After a break the client may still come back.</summary>
    public enum Line
    {
        Holds,
        /// <summary>It broke while messages were still coming: the player may have pulled the plug.</summary>
        Broken,
        /// <summary>It had been silent before it broke, which isn't the player's fault.</summary>
        Faded,
        /// <summary>The service closed it because it couldn't carry all that was sent (back-pressure).</summary>
        Drowned,
    }

    /// <summary>One connection.</summary>
    public sealed class Visitor
    {
        private readonly RoomRelay relay;
        /// <summary>When the client was heard last, and when it returned after a silence.</summary>
        private long heard;
        private long? back;

        internal Visitor(RoomRelay relay, Action<RoomMessage> send, string account, string address) =>
            (this.relay, Send, Account, Address, heard) = (relay, send, account, address, relay.clock.GetTimestamp());

        public bool IsInRoom => Room != null;
        public Line Line { get; private set; }

        public void LoseLine(bool isDrowned = false) => Line = isDrowned ? Line.Drowned : relay.Since(heard) > silence ? Line.Faded : Line.Broken;
        public void ComeBack() => Line = Line.Holds;

        internal string Account { get; }
        internal string Address { get; }
        internal Action<RoomMessage> Send { get; }
        internal string? Lobby { get; set; }
        internal OpenRoom? Room { get; set; }
        internal int Number { get; set; }
        /// <summary>How many players had entered the room before this one.</summary>
        internal int Turn { get; set; }
        internal int Trip { get; set; }

        public void Receive(RoomMessage message)
        {
            if (relay.Since(heard) > silence) back = relay.clock.GetTimestamp();
            heard = relay.clock.GetTimestamp();
            if (message.Kind is "say" or "set" or "ping") relay.Talk(this, message);
            else lock (relay.gate) relay.Receive(this, message);
        }

        public void Leave()
        {
            lock (relay.gate) relay.Leave(this);
        }

        /// <summary>
        /// Whether another player has deserted this one, who was there. That can't be said of somebody whose own connection was broken a moment
        /// ago, since the other one saw a motionless opponent; nor at the server's own computer when another's connection to it breaks: its
        /// player may have pulled the cable.
        /// </summary>
        internal bool IsLeftBy(Visitor other) => Line == Line.Holds && relay.Since(heard) <= silence
            && (back == null || relay.clock.GetElapsedTime(back.Value, other.heard) > pardon)
            && (other.Line == Line.Holds || (other.Line == Line.Broken && (Address != "" || other.Address == "")));
    }

    internal sealed class OpenRoom(RoomWish wish)
    {
        public readonly Lock Gate = new();
        /// <summary>In ascending order of their numbers.</summary>
        public readonly List<Visitor> Players = [];
        /// <summary>The room as others see it. It is read without a lock, so it is immutable and replaced as a whole.</summary>
        public RoomInfo Info
        {
            get;
            private set => (field, Bytes) = (value, JsonSerializer.SerializeToUtf8Bytes(value).Length);
        } = new(wish.Name, 0, wish.MaxPlayers, Merge([], wish.Properties));
        /// <summary>Size of the room's entry in lists.</summary>
        public int Bytes { get; private set; }
        /// <summary>The player who has been there for longest: a newcomer may not even know yet what is played.</summary>
        public Visitor? Host;
        public int Entered;

        public string Name => wish.Name;
        public string Lobby => wish.Lobby;
        public string Code => wish.Code;
        public int MaxPlayers => wish.MaxPlayers;

        public void Count() => Info = Info with { PlayerCount = Players.Count };
        public void Change(JsonObject changes) => Info = Info with { Properties = Merge((JsonObject)Info.Properties.DeepClone(), changes) };

        public void Tell(RoomMessage message, Visitor? except = null)
        {
            foreach (Visitor player in Players)
                if (player != except) player.Send(message);
        }
    }

    private void Receive(Visitor from, RoomMessage message)
    {
        if (message is { Kind: "start", Wish: { } wish }) Start(from, wish);
        if (message.Kind != "lobby" || message.Text.Length > LongestText) return;
        from.Lobby = message.Text;
        from.Send(ListOf(message.Text));
    }

    private void Talk(Visitor from, RoomMessage message)
    {
        if (message.Kind == "ping") from.Trip = Math.Clamp(message.Trip, 0, LongestTrip);
        if (from.Room is not { } room)
        {
            if (message.Kind == "ping") from.Send(new("pong"));
            return;
        }
        bool isNews = false;
        lock (room.Gate)
            switch (message.Kind)
            {
                case "say" when message.Data.Length <= LargestMessage: Say(from, room, message); break;
                case "set" when room.Host == from && message.Properties is { } changes:
                    room.Change(changes);
                    room.Tell(new("room") { Room = room.Info });
                    isNews = true;
                    break;
                case "ping": from.Send(new("pong") { Trips = room.Players.ToDictionary(static p => p.Number, static p => p.Trip) }); break;
            }
        if (isNews) lock (gate) ShowLobby(room.Lobby);
    }

    // ---- Coming and going ----

    private void Start(Visitor who, RoomWish wish)
    {
        OpenRoom? room = rooms.GetValueOrDefault(wish.Name), company = room == null && wish.SeeksCompany ? FindCompany(who, wish.Lobby) : null;
        bool isLocked = wish.Code + company?.Code != "";
        if (company != null && !isLocked) (room, wish) = (company, wish with { Name = company.Name });
        RoomWish? own = IsSound(wish) ? wish : null;
        foreach (IRoomWitness witness in witnesses) own = own == null ? null : witness.Admit(own, who.Account, opens: room == null);
        string fault = who.Room != null || own == null ? RoomAnswer.Refused
            : room == null && wish.Mode == RoomMode.Client ? RoomAnswer.Missing
            : room == null && company != null ? RoomAnswer.Locked
            : room?.Players.Count >= room?.MaxPlayers ? RoomAnswer.Full
            : room == null || Opens(who, wish.Code, room) ? "" : RoomAnswer.WrongCode;
        if (fault != "")
        {
            who.Send(new("failed") { Text = fault, Room = fault == RoomAnswer.Locked ? company!.Info : null });
            return;
        }
        room ??= rooms[wish.Name] = new(own!);
        lock (room.Gate)
        {
            who.Room = room;
            who.Number = 1;
            who.Turn = room.Entered++;
            while (room.Players.Exists(p => p.Number == who.Number)) who.Number++;
            room.Players.Insert(who.Number - 1, who);           // all lower numbers are taken
            room.Host ??= who;
            room.Count();
            playing[who.Account] = playing.GetValueOrDefault(who.Account) + 1;
            foreach (IRoomWitness witness in witnesses) witness.Came(room.Name, who.Account);
            who.Send(new("in") { Player = who.Number, Host = room.Host.Number, Players = [.. room.Players.Select(static p => p.Number)], Room = room.Info });
            room.Tell(new("joined") { Player = who.Number }, who);
        }
        ShowLobby(room.Lobby);
    }

    private OpenRoom? FindCompany(Visitor who, string lobby) => rooms.Values.FirstOrDefault(r => r.Lobby == lobby && r.Players.Count < r.MaxPlayers
        && r.Host is { Line: Line.Holds } host && host.Account != who.Account);

    private bool Opens(Visitor who, string code, OpenRoom room)
    {
        if (room.Code == "") return true;
        wrongCodes.RemoveAll(w => Since(w.When) > memory);
        int most = wrongCodes.Count(w => w.Room == room.Name) < ManyWrong ? MostWrong : MostWrongThen;
        if (wrongCodes.Count(w => w.Account == who.Account) >= most) return false;
        if (who.Address != "" && wrongCodes.Count(w => w.Room == room.Name && w.Address == who.Address) >= MostFromAddress) return false;
        if (code == room.Code) return true;
        if (code != "") wrongCodes.Add((clock.GetTimestamp(), who.Account, who.Address, room.Name));
        return false;
    }

    private static bool IsSound(RoomWish wish) =>
        wish.Name.Length is > 0 and <= LongestText && wish.Lobby.Length <= LongestText && wish.Code.Length <= LongestText
        && wish.MaxPlayers is > 0 and <= MostPlayers;

    private void Leave(Visitor who)
    {
        visitors.Remove(who);
        if (who.Room is not { } room) return;
        lock (room.Gate)
        {
            who.Room = null;
            room.Players.Remove(who);
            room.Count();
            if (--playing[who.Account] == 0) playing.Remove(who.Account);
            if (room.Players.Count == 0) rooms.Remove(room.Name);
            Visitor[] others = [.. room.Players.Where(p => p.IsLeftBy(who))];
            foreach (IRoomWitness witness in witnesses)
                witness.Left(room.Name, who.Account, [.. others.Select(static p => p.Account)], isLost: who.Line is Line.Broken or Line.Faded);
            if (room.Host == who) room.Host = room.Players.MinBy(static p => p.Turn);
            foreach (Visitor player in room.Players)
                player.Send(new("left") { Player = who.Number, Host = room.Host!.Number, IsCutOff = !others.Contains(player) });
        }
        ShowLobby(room.Lobby);
    }

    /// <summary>Takes an account out of a room because it does something else now, even if its connection hasn't said so yet.</summary>
    public void Leave(string room, string account)
    {
        lock (gate)
            foreach (Visitor gone in rooms.GetValueOrDefault(room)?.Players.FindAll(p => p.Account == account) ?? []) Leave(gone);
    }

    // ---- What is told ----

    private void Say(Visitor from, OpenRoom room, RoomMessage message)
    {
        var told = new RoomMessage("say") { Player = from.Number, Data = message.Data };
        if (message.Player == 0) room.Tell(told, from);
        else room.Players.Find(p => p.Number == message.Player)?.Send(told);
    }

    private static JsonObject Merge(JsonObject properties, JsonObject changes)
    {
        foreach ((string key, JsonNode? value) in changes)
        {
            if (value is not JsonValue || value.ToString().Length > LongestText || (!properties.ContainsKey(key) && properties.Count == MostProperties)) continue;
            JsonNode? before = properties[key];
            properties[key] = value.DeepClone();
            if (properties.ToJsonString().Length <= MostBytes) continue;
            if (before == null) properties.Remove(key);
            else properties[key] = before;
        }
        return properties;
    }

    // ---- Lists of rooms, with one room per host. They are long and change often, so they are serialised outside the lock. ----

    private RoomMessage ListOf(string lobby) => lists.GetValueOrDefault(lobby) ?? new RoomMessage("lobby") { Text = lobby };

    private void ShowLobby(string name)
    {
        changedLobbies.Add(name);
        if (restBetweenLists == default) ShowLists();
        else if (!areListsDue) _ = ShowListsLater();
    }

    private async Task ShowListsLater()
    {
        areListsDue = true;
        await Task.Delay(restBetweenLists + TimeSpan.FromSeconds(lastLists / ListsPerSecond), clock);
        ShowLists();
    }

    private void ShowLists()
    {
        List<(Visitor Looker, RoomMessage List)> news = [];
        lock (gate)
        {
            areListsDue = false;
            foreach (string lobby in changedLobbies) lists.Remove(lobby);
            var shown = rooms.Values.Where(r => changedLobbies.Contains(r.Lobby)).DistinctBy(static r => (r.Lobby, r.Host?.Account));
            foreach (var open in shown.GroupBy(static r => r.Lobby))
                lists[open.Key] = new("lobby")
                {
                    Text = open.Key, Rooms = [.. FairShare.Of([.. open], static r => r.Host!.Address, static r => r.Bytes).Select(static r => r.Info)],
                };
            foreach (Visitor v in visitors)                 // players in a room don't look at lists
                if (v is { Room: null, Lobby: { } lobby } && changedLobbies.Contains(lobby)) news.Add((v, ListOf(lobby)));
            changedLobbies.Clear();
        }
        lastLists = news.Sum(static n => (double)n.List.WriteShared().Length);
        foreach ((Visitor looker, RoomMessage list) in news) looker.Send(list);
    }
}
