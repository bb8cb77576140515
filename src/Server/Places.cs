using System.Net;
using Microsoft.AspNetCore.Connections;

namespace Strovia.Server;

/// <summary>
/// Who may be connected. Anybody may as long as there is room. Then whoever comes gets the place of a stranger who has said nothing yet, and
/// there the oldest of the address that has most; so nobody keeps others out, however many addresses he has. Whoever has shown his account
/// keeps his place, unless hundreds sit at his address.
/// </summary>
internal sealed class Places(int most = 5000)
{
    /// <summary>Places of known players that an address keeps when there is no room: those of a school.</summary>
    private const int MostOfAddress = 500;

    /// <summary>All who are connected, by what is known of them and by address, the oldest first.</summary>
    private readonly Dictionary<(bool IsKnown, string Home), LinkedList<Place>> groups = [];
    private int all;

    public async Task Serve(ConnectionContext connection, ConnectionDelegate serve)
    {
        var place = new Place(this, connection);
        if (!Enter(place, Guests.Home((connection.RemoteEndPoint as IPEndPoint)?.Address)))
        {
            connection.Abort();
            return;
        }
        try
        {
            connection.Features.Set(place);
            await serve(connection);
        }
        finally { Leave(place); }
    }

    private bool Enter(Place place, string home)
    {
        Place? other = null;
        lock (groups)
        {
            if (all >= most && (other = WhoGoes()) == null) return false;
            if (other != null) Remove(other);
            all++;
            Add(place, (false, home));
        }
        other?.Lose();
        return true;
    }

    private Place? WhoGoes()
    {
        ((bool isKnown, _), LinkedList<Place> group) = groups.MinBy(static g => (g.Key.IsKnown, -g.Value.Count));
        return !isKnown || group.Count > MostOfAddress ? group.First!.Value : null;
    }

    private void Leave(Place place)
    {
        lock (groups) Remove(place);
    }

    /// <param name="home">Where he comes from; a proxy may have brought him.</param>
    public void Keep(Place place, string home)
    {
        lock (groups)
        {
            if (place.Node.List == null) return;                // another has it already
            Remove(place);
            all++;
            Add(place, (true, home));
        }
    }

    private void Add(Place place, (bool, string) group)
    {
        if (!groups.TryGetValue(group, out LinkedList<Place>? own)) groups[group] = own = [];
        own.AddLast(place.Node);
        place.Group = group;
    }

    private void Remove(Place place)
    {
        if (place.Node.List is not { } group) return;
        all--;
        group.Remove(place.Node);
        if (group.Count == 0) groups.Remove(place.Group);
    }
}

/// <summary>A connection.</summary>
internal sealed class Place
{
    private readonly Places places;
    private readonly ConnectionContext connection;

    public Place(Places places, ConnectionContext connection) => (this.places, this.connection, Node) = (places, connection, new(this));

    public LinkedListNode<Place> Node { get; }
    public (bool IsKnown, string Home) Group { get; set; }

    public void Keep(string home) => places.Keep(this, home);
    public void Lose() => connection.Abort();
}
