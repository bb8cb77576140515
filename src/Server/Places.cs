using System.Net;
using Microsoft.AspNetCore.Connections;

namespace Strovia.Server;

/// <summary>
/// Who may be connected. Anybody may as long as there is room. Then strangers who have shown no account make room first, but for a few, and always
/// the network that has most, and there the address: its account that has most loses its oldest connection. So nobody keeps others out, however
/// many lines, accounts, addresses or long letters he has.
/// </summary>
internal sealed class Places(int most = 5000)
{
    /// <summary>A connection takes a place, and another for each such part of a letter that it brings.</summary>
    private const int PlaceBytes = 64 << 10;
    /// <summary>One of so many places is for strangers. Everybody is one until he has shown his account, and they shall not push out one another.</summary>
    private const int PartOfStrangers = 10;
    private const string Strangers = "strangers", Known = "known";

    /// <summary>Everybody hangs on one: first strangers or known, then the network, the address and the account.</summary>
    private sealed class Branch(Branch? of, string name)
    {
        /// <summary>In the order in which they came: among equals, whoever came last stays.</summary>
        private readonly OrderedDictionary<string, Branch> parts = [];

        public int Taken { get; private set; }
        /// <summary>The oldest first.</summary>
        public LinkedList<Place> Places { get; } = [];

        public Branch this[string part] => parts.TryGetValue(part, out Branch? own) ? own : parts[part] = new(this, part);

        public void Take(int places)
        {
            Taken += places;
            if (Taken == 0) of?.parts.Remove(name);
            of?.Take(places);
        }

        /// <summary>Where most places are taken, there the oldest. Thousands may have to go at once, so nothing is sorted for it.</summary>
        public Place WhoGoes()
        {
            Branch? fullest = null;
            foreach (Branch part in parts.Values)
                if (part.Taken > (fullest?.Taken ?? 0)) fullest = part;
            return fullest?.WhoGoes() ?? Places.First!.Value;
        }
    }

    private readonly Branch all = new(null, "");

    public async Task Serve(ConnectionContext connection, ConnectionDelegate serve)
    {
        var place = new Place(this, connection);
        Put(place, (Guests.Home((connection.RemoteEndPoint as IPEndPoint)?.Address), ""), 1, isNew: true);
        try
        {
            connection.Features.Set(place);
            await serve(connection);
        }
        finally
        {
            lock (all) Remove(place);
        }
    }

    /// <summary>Gives him so many places, and makes room for them. Whoever has lost his already gets none.</summary>
    private void Put(Place place, (string Home, string Account) owner, int size, bool isNew = false)
    {
        List<Place> gone = [];
        lock (all)
        {
            if (!isNew && place.Node.List == null) return;
            if (isNew) MakeRoom(most - size);                   // there is always one for a newcomer
            Remove(place);
            (place.Owner, place.Size) = (owner, size);
            Branch branch = BranchOf(place);
            branch.Places.AddLast(place.Node);
            branch.Take(size);
            MakeRoom(most);
        }
        foreach (Place other in gone) other.Lose();

        void MakeRoom(int mostTaken)
        {
            while (all.Taken > mostTaken)
            {
                Branch strangers = all[Strangers];
                gone.Add((strangers.Taken > most / PartOfStrangers ? strangers : all).WhoGoes());
                Remove(gone[^1]);
            }
        }
    }

    private Branch BranchOf(Place place)
    {
        (string home, string account) = place.Owner;
        return all[account == "" ? Strangers : Known][Guests.Network(home)][home][account];
    }

    /// <param name="home">Where he comes from; a proxy may have brought him, and others before him.</param>
    /// <param name="account">Empty for a stranger.</param>
    /// <param name="bytes">Of the letter that he brings.</param>
    public void Know(Place place, string home, string account, long bytes)
    {
        int size = 1 + (int)(bytes / PlaceBytes);
        if ((home, account) != place.Owner || size != place.Size) Put(place, (home, account), size);
    }

    private void Remove(Place place)
    {
        if (place.Node.List == null) return;
        Branch branch = BranchOf(place);
        branch.Places.Remove(place.Node);
        branch.Take(-place.Size);
    }
}

/// <summary>A connection.</summary>
internal sealed class Place
{
    private readonly Places places;
    private readonly ConnectionContext connection;

    public Place(Places places, ConnectionContext connection) => (this.places, this.connection, Node) = (places, connection, new(this));

    public LinkedListNode<Place> Node { get; }
    public (string Home, string Account) Owner { get; set; }
    public int Size { get; set; }
    /// <summary>So many have come over it.</summary>
    public int Questions { get; set; }

    /// <inheritdoc cref="Places.Know"/>
    public void Know(string home, string account, long bytes) => places.Know(this, home, account, bytes);
    public void Lose() => connection.Abort();
}
