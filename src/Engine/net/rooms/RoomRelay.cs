using System.Text.Json;
using System.Text.Json.Nodes;

namespace Strovia.Engine;

/// <summary>
/// The room service itself: it knows the rooms and who is in them, and passes messages on. Players see each other only by what it tells,
/// so it says who a message comes from, and nobody reaches a room that he isn't in. Any thread may call it.
/// </summary>
public sealed class RoomRelay
{
    public const int LargestMessage = 12 << 10, MostPlayers = 30;
    private const int LongestText = 100, MostProperties = 16, MostBytes = 500, LongestTrip = 10_000;

    /// <summary>
    /// Wrong codes in ten minutes, by one account anywhere. A code is short, so nobody may try all of them; but who guesses shuts no room to its
    /// friends, wherever they sit. At a room for which many were tried, as somebody with many accounts does, each may be wrong once and not again.
    /// With hundreds of accounts that would still be enough: so after twice as many, nobody else from that address gets into this room.
    /// </summary>
    private const int MostWrong = 10, ManyWrong = 30, MostWrongThen = 2, MostFromAddress = 60;
    /// <summary>Bytes of lists that are sent in a second. When many look at many rooms, they come more seldom.</summary>
    private const double ListsPerSecond = 10e6;
    private static readonly TimeSpan memory = TimeSpan.FromMinutes(10);
    /// <summary>Each machine says something every second. So long after a silence its player has no right to his opponent's patience.</summary>
    private static readonly TimeSpan silence = TimeSpan.FromSeconds(3), pardon = TimeSpan.FromSeconds(5);

    /// <summary>For those who come and go. Whoever talks in a room only waits for others in it.</summary>
    private readonly Lock gate = new();
    private readonly Dictionary<string, OpenRoom> rooms = [];
    private readonly HashSet<Visitor> visitors = [];
    /// <summary>As they were shown last. Until they are shown again, newcomers get the same.</summary>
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

    /// <param name="restBetweenLists">So long a lobby's list of rooms stays as it is; then all who look get the newest.</param>
    public RoomRelay(TimeProvider? time = null, TimeSpan restBetweenLists = default, params IRoomWitness[] witnesses) =>
        (clock, this.restBetweenLists, this.witnesses) = (time ?? TimeProvider.System, restBetweenLists, witnesses);

    /// <param name="send">Takes what the service tells this visitor. It must return at once and not call back.</param>
    /// <param name="account">Who he is, over however many connections he comes.</param>
    /// <param name="address">Where he comes from, which many may share; empty for this computer.</param>
    public Visitor Enter(Action<RoomMessage> send, string account = "", string address = "")
    {
        var visitor = new Visitor(this, send, account, address);
        lock (gate) visitors.Add(visitor);
        return visitor;
    }

    private TimeSpan Since(long time) => clock.GetElapsedTime(time);

    /// <summary>How many people are in rooms, however many connections each has.</summary>
    public int Playing
    {
        get
        {
            lock (gate) return playing.Count;
        }
    }

    /// <summary>Somebody who has opened a room in which there is a free place.</summary>
    public readonly record struct Waiting(string Account, string Name, int Rating, string Lobby, string Room);

    /// <summary>Everybody who waits in a room; nobody when there are so many rooms that one needn't look for a certain one.</summary>
    public IReadOnlyList<Waiting> WhoWaits(int mostRooms)
    {
        lock (gate)
            return rooms.Count > mostRooms ? [] : [.. rooms.Values.Where(static r => r.Host != null && r.Info.PlayerCount < r.MaxPlayers)
                .Select(static r => new Waiting(r.Host!.Account, r.Info.Text("name"), r.Info.Number("rating"), r.Lobby, r.Name))];
    }

    /// <summary>How somebody's line to the service is. While it doesn't hold, he may still come back.</summary>
    public enum Line
    {
        Holds,
        /// <summary>In the middle of a word: he may have pulled the plug.</summary>
        Broken,
        /// <summary>It was silent before, which isn't his fault.</summary>
        Faded,
        /// <summary>More was said to him than it can carry.</summary>
        Drowned,
    }

    /// <summary>One connection.</summary>
    public sealed class Visitor
    {
        private readonly RoomRelay relay;
        /// <summary>When he was heard last, and when he came back after a silence.</summary>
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
        /// <summary>How many had entered the room before him.</summary>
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
        /// Whether another has left him, who was there, and wasn't cut off. Nobody can say that whose own line was broken a moment ago, so that the
        /// other saw him stand still, nor who sits at this computer when another's line to it breaks: that may be its own cable.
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
        /// <summary>As others see the room. They read it at any time, so it is never changed but made anew.</summary>
        public RoomInfo Info
        {
            get;
            private set => (field, Bytes) = (value, JsonSerializer.SerializeToUtf8Bytes(value).Length);
        } = new(wish.Name, 0, wish.MaxPlayers, Merge([], wish.Properties));
        /// <summary>So much of a list it takes.</summary>
        public int Bytes { get; private set; }
        /// <summary>Who has been there for longest: a newcomer may not even know yet what is played.</summary>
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

    /// <summary>Somebody does something else now, and his line may not have told it yet.</summary>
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

    // ---- Lists of rooms, with one of each host. They are long, and change with every room: others talk on while they are written. ----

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
            foreach (Visitor v in visitors)                 // whoever plays doesn't look
                if (v is { Room: null, Lobby: { } lobby } && changedLobbies.Contains(lobby)) news.Add((v, ListOf(lobby)));
            changedLobbies.Clear();
        }
        lastLists = news.Sum(static n => (double)n.List.WriteShared().Length);
        foreach ((Visitor looker, RoomMessage list) in news) looker.Send(list);
    }
}
