using System.Globalization;

namespace Strovia.Game.online;

/// <summary>A fighter on the field of a tour, as the host sees him.</summary>
/// <param name="Fighter">His id.</param>
/// <param name="State">What he does.</param>
public readonly record struct Standing(string Identity, string Fighter, int State, Vec3 Place, float Health, float MostHealth)
{
    private const int MostFighters = 20;

    public static Standing Of(GameObj f) => new(f.objectID, f.node.Name["char".Length..], f.state, f.Place, f.hp, f.maxHP);

    /// <summary>Somebody whom another fighter has called in: who that is. Null for all others.</summary>
    public string? Caller => CallerOf(Identity);

    internal static string? CallerOf(string identity) => identity.IndexOf('s') is > 0 and var at ? identity[..at] : null;

    /// <summary>A player's own fighter, whom only the room's commands let in.</summary>
    public bool IsPlayers => Identity.StartsWith('p') && Caller == null;

    internal void Write(BinaryWriter to)
    {
        to.Write(Identity);
        to.Write(Fighter);
        to.Write(State);
        foreach (float number in (ReadOnlySpan<float>)[Place.x, Place.y, Place.z, Health, MostHealth]) to.Write(number);
    }

    internal static Standing[] ReadAll(CallReader from)
    {
        int count = from.ReadInt32();
        if (count is < 0 or > MostFighters) throw new InvalidDataException($"{count} fighters");
        var fighters = new Standing[count];
        for (int i = 0; i < count; i++)
        {
            fighters[i] = new(from.ReadString(), from.ReadString(), from.State(), from.Place(), from.Amount(), from.Amount());
            if (fighters[i].Identity is not ['p' or 'e', _, ..] || !SpriteSheets.IsFighter(fighters[i].Fighter))
                throw new InvalidDataException($"{fighters[i]} is no fighter");
        }
        return fighters;
    }

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{Identity} {Fighter} {Health:0}/{MostHealth:0}");
}
