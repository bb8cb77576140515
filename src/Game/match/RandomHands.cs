namespace Strovia.Game.match;

/// <summary>
/// Somebody who presses buttons without a plan, the same ones for the same seed. It ends up in a fight that uses all moves.
/// </summary>
public sealed class RandomHands(string fighterID, ulong seed)
{
    private static readonly string[] buttons = ["kLeft", "kRight", "kUp", "kDown", "btnA", "btnB", "btnX", "btnY", "btnS"];
    private const int Directions = 4;

    private readonly int[] pressedAt = new int[buttons.Length];
    private ulong state = seed * 2 + 1;

    /// <summary>Decides for the coming game frame: now and then a button goes down, and held ones come up again.</summary>
    public void Play(int frame, InputTape tape)
    {
        for (int i = 0; i < buttons.Length; i++)
        {
            if (pressedAt[i] == 0)
            {
                if (Draw(i < Directions ? 60 : 45) != 0) continue;
                tape.Add(frame, fighterID, $"{buttons[i]} {frame}");
                pressedAt[i] = frame;
            }
            else if (Draw(i < Directions ? 25 : 8) == 0)
            {
                tape.Add(frame, fighterID, $"{buttons[i]} {-pressedAt[i]}");
                pressedAt[i] = 0;
            }
        }
    }

    private int Draw(int range)
    {
        state = state * 6364136223846793005 + 1442695040888963407;
        return (int)((state >> 33) % (ulong)range);
    }
}
