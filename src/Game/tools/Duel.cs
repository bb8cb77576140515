using System.IO.Pipes;

namespace Strovia.Game.tools;

/// <summary>
/// One side of a versus match between two processes, each with random button presses. Inputs arrive 20 to 200 milliseconds late, so both sides must
/// roll back again and again, and still end with the same hash.
/// </summary>
internal sealed class Duel : IDisposable
{
    private const int Stage = 401, TeamSize = 3, HashEvery = 100;
    /// <summary>In game frames of 20 milliseconds.</summary>
    private const int LongestDelay = 10;
    /// <summary>Bytes that wait in the pipe: both sides write a line before they read one.</summary>
    private const int Room = 4096;

    private readonly FightSetup setup;
    private readonly RandomHands hands;
    private readonly PipeStream line;
    private readonly StreamReader reader;
    private readonly StreamWriter writer;

    private readonly InputTape own = new(), others = new();
    private readonly Queue<(int Step, string News)> underway = [];
    private Dice dice;
    private int told;

    public Duel(string name, bool isHost, string hostsFighter, string guestsFighter, int seed)
    {
        seed = 2 * seed + (isHost ? 0 : 1);                 // before they meet, two machines have different random numbers
        setup = new(FightForm.Versus, Stage, TeamOf(hostsFighter)) { Opponents = TeamOf(guestsFighter), Seed = seed };
        hands = new(isHost ? "p0" : FightSetup.Challenger, (ulong)seed);
        dice = new((ulong)seed);
        line = isHost ? new NamedPipeServerStream(name, PipeDirection.InOut, 1, PipeTransmissionMode.Byte, PipeOptions.None, Room, Room)
            : new NamedPipeClientStream(name);
        if (line is NamedPipeServerStream host) host.WaitForConnection();
        else ((NamedPipeClientStream)line).Connect(TimeSpan.FromSeconds(30));
        (reader, writer) = (new(line), new(line) { AutoFlush = true });
    }

    private static string[] TeamOf(string fighter) => [.. Enumerable.Repeat(fighter, TeamSize)];

    public void Dispose() => line.Dispose();

    /// <summary>Prints "frame N hash H" for frames that no late input can change any more.</summary>
    public int Fight(int frames, TextWriter output)
    {
        setup.Start();
        int steps = 0;
        for (; steps < frames && uiFrameManager.state != uiFrameManager.ST_PVPOVER; steps++)
        {
            hands.Play(Global.gameFrame + 1, own);
            Step(steps);
            if (Global.gameFrame % HashEvery == 2 * LongestDelay && Global.gameFrame > HashEvery) PrintHash(Global.gameFrame - 2 * LongestDelay, output);
        }
        for (int end = steps + LongestDelay + 1; steps < end; steps++) Step(steps);
        output.WriteLine($"frame {Global.gameFrame} hash {StateHash.Now():x16} after {own.Count + others.Count} inputs");
        FightSetup.End();
        return 0;
    }

    private void Step(int step)
    {
        own.Send(Global.gameFrame + 1);
        writer.WriteLine(string.Join(';', own.From(told)));
        told = own.Count;
        underway.Enqueue((step + 1 + dice.Next(LongestDelay), reader.ReadLine() ?? ""));     // empty when the other side has ended
        while (underway.TryPeek(out (int Step, string News) next) && next.Step <= step)
        {
            foreach (string news in underway.Dequeue().News.Split(';')) others.Add(news);
            others.Send(int.MaxValue);
        }
        World.Step();
    }

    private static void PrintHash(int frame, TextWriter output)
    {
        if (uiFrameManager.gameStateList[frame / 10].image is { } image) output.WriteLine($"frame {frame} hash {image.Hash():x16}");
    }
}
