namespace Strovia.Engine;

/// <summary>Sees what happens in the rooms of a <see cref="RoomRelay"/>, which waits for it: it must return at once and not call back.</summary>
public interface IRoomWitness
{
    /// <summary>The room as he may open or enter it; null when it isn't for him.</summary>
    /// <param name="opens">There is no such room yet.</param>
    RoomWish? Admit(RoomWish wish, string account, bool opens) => wish;

    void Came(string room, string account) { }

    /// <param name="others">Those whom he has left: they were there, on lines that hadn't broken.</param>
    /// <param name="isLost">His own line had broken, and he didn't come back.</param>
    void Left(string room, string account, IReadOnlyCollection<string> others, bool isLost) { }
}
