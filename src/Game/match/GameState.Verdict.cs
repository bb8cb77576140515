using System.Globalization;
using System.Runtime.InteropServices;

namespace Strovia.Game.match;

// All machines follow the host's checkpoints. So whoever has only heard them knows who has won.
public partial struct GameState
{
    /// <summary>Numbers of the winner and the loser, when a message to the room is a checkpoint of a match that one of two people has won.</summary>
    public static (int Winner, int Loser)? VerdictOf(ReadOnlySpan<byte> message)
    {
        if (message.Length != 1 + Size || message[0] != (byte)online.RoomCall.GameState) return null;
        var s = MemoryMarshal.Read<GameState>(message[1..]);
        bool hasFirstLost = s.pvpSpawnNo[0] >= TeamSize;
        if (hasFirstLost == s.pvpSpawnNo[1] >= TeamSize) return null;
        int winner = s.OwnerOf(hasFirstLost ? 2 : 1), loser = s.OwnerOf(hasFirstLost ? 1 : 2);
        return winner > 0 && loser > 0 ? (winner, loser) : null;
    }

    /// <summary>0 for the computer.</summary>
    private readonly int OwnerOf(int team)
    {
        foreach (SyncChar f in charList)
            if (f.teamID == team && f.objID.ToString() is ['p', .. var number]
                && int.TryParse(number, NumberStyles.None, CultureInfo.InvariantCulture, out int player)) return player;
        return 0;
    }
}
