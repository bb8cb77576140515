namespace Strovia.Engine;

/// <summary>Sees what happens in the rooms of a <see cref="RoomRelay"/>, which waits for it: it must return at once and not call back.</summary>
public interface IRoomWitness
{
    /// <summary>A host has told his whole room something that can't be lost.</summary>
    /// <param name="accountOf">Whose number that is; null for nobody's.</param>
    void HostSaid(byte[] message, Func<int, string?> accountOf) { }

    void Came(string room, string account) { }

    /// <param name="others">Those who stay, without whoever has lost his line.</param>
    void Left(string room, string account, IEnumerable<string> others) { }
}
