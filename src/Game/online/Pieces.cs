namespace Strovia.Game.online;

/// <summary>Puts together long messages that arrive in pieces, in any order.</summary>
internal sealed class Pieces<T> where T : class
{
    /// <summary>Limits for each sender, so that a player who leaves messages unfinished blocks nobody else.</summary>
    private const int MostPieces = 1024, MostOpen = 30;

    private readonly Dictionary<(int From, string Key), T?[]> open = [];

    /// <summary>Returns the whole message with its last piece, and null before.</summary>
    public T[]? Add(int from, string key, T piece, int index, int total)
    {
        if (!open.TryGetValue((from, key), out T?[]? pieces))
        {
            if (total is < 1 or > MostPieces || open.Keys.Count(k => k.From == from) >= MostOpen) return null;
            open[(from, key)] = pieces = new T?[total];
        }
        if ((uint)index < (uint)pieces.Length) pieces[index] = piece;
        if (Array.IndexOf(pieces, null) >= 0) return null;
        open.Remove((from, key));
        return pieces!;
    }

    /// <summary>Drops the unfinished messages of a player who has left.</summary>
    public void Forget(int from)
    {
        foreach ((int, string) key in open.Keys.Where(k => k.From == from).ToArray()) open.Remove(key);
    }
}
