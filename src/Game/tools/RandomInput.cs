namespace Strovia.Game.tools;

/// <summary>
/// Random button presses for a fighter, who mostly walks toward the opponent. Deterministic: the same seed gives the same presses. Sooner or later
/// they use every move.
/// </summary>
public sealed class RandomInput(string fighterId, ulong seed)
{
    private const int LeftIndex = 0, RightIndex = 1, DirectionCount = 4;
    private static readonly FighterInput[] buttons =
    [
        FighterInput.kLeft, FighterInput.kRight, FighterInput.kUp, FighterInput.kDown,
        FighterInput.btnA, FighterInput.btnB, FighterInput.btnX, FighterInput.btnY, FighterInput.btnS,
    ];

    private readonly int[] pressFrames = new int[buttons.Length];
    private ulong rngState = seed * 2 + 1;

    /// <summary>Decides for the coming game frame: now and then a button goes down, and held ones come up again.</summary>
    public void PressButtons(int frame, InputRecording recording)
    {
        if (GameObj.getObj(fighterId) is not { } fighter) return;
        float distance = Exists(fighter.objClosest) ? fighter.objClosest.Position.x - fighter.Position.x : 0;
        for (int i = 0; i < buttons.Length; i++)
        {
            bool isForward = (i == LeftIndex && distance < -1) || (i == RightIndex && distance > 1);
            bool isHeld = pressFrames[i] > 0;
            int meanWaitFrames = isHeld ? (isForward ? 60 : i < DirectionCount ? 15 : 8) : isForward ? 10 : i < DirectionCount ? 80 : 45;
            if (NextRandom(meanWaitFrames) != 0) continue;
            recording.Add(frame, fighterId, new(buttons[i], isHeld ? -pressFrames[i] : frame));
            pressFrames[i] = isHeld ? 0 : frame;
        }
    }

    private int NextRandom(int range)
    {
        rngState = rngState * 6364136223846793005 + 1442695040888963407;
        return (int)((rngState >> 33) % (ulong)range);
    }
}
