using System.Net;
using Microsoft.AspNetCore.Connections;

namespace Strovia.Server;

/// <summary>
/// Limits the connections. When all places are taken, the network with the most connections loses one: in it the address with the most, there the account
/// with the most, and of that the oldest. Clients without an account go first. So nobody keeps others out, with however many accounts or addresses.
/// </summary>
internal sealed class Places(int most = 5000)
{
    /// <summary>A connection takes one place, and another for so many bytes of a body.</summary>
    private const int PlaceBytes = 64 << 10;
    /// <summary>One in so many places is for clients without an account. Everybody is one at first, and they shall not push out one another.</summary>
    private const int PartOfStrangers = 10;
    private const string Strangers = "strangers", Known = "known";

    /// <summary>A node in the tree of connections: with or without an account, then network, address and account.</summary>
    private sealed class Branch(Branch? of, string name)
    {
        /// <summary>In the order in which they came: among equals, the oldest loses.</summary>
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

        /// <summary>The oldest connection of the fullest branch. Thousands may have to go at once, so nothing is sorted.</summary>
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

    /// <summary>Gives a connection its places, and ends others if there are too few. One that was ended already gets none.</summary>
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

    /// <param name="home">The client's household. One connection of a proxy may bring several.</param>
    /// <param name="account">Empty for a client without one.</param>
    /// <param name="bytes">Kept in memory for the client.</param>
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

/// <summary>A connection, and how many of the <see cref="Places"/> it takes.</summary>
internal sealed class Place
{
    private readonly Places places;
    private readonly ConnectionContext connection;

    public Place(Places places, ConnectionContext connection) => (this.places, this.connection, Node) = (places, connection, new(this));

    public LinkedListNode<Place> Node { get; }
    public (string Home, string Account) Owner { get; set; }
    public int Size { get; set; }
    /// <summary>Requests that have come over it.</summary>
    public int Questions { get; set; }

    /// <inheritdoc cref="Places.Know"/>
    public void Know(string home, string account, long bytes) => places.Know(this, home, account, bytes);
    public void Lose() => connection.Abort();
}
