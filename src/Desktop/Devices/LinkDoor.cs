using System.IO.Pipes;
using System.Security.Cryptography;
using System.Text;
using Strovia.Engine;

namespace Strovia.Desktop.Devices;

/// <summary>A link starts the program again. If the game is already running, the new process passes the link on by a named pipe and ends.</summary>
internal sealed class LinkDoor : IDisposable
{
    private const int LongestLink = 2000, Patience = 500;

    private readonly CancellationTokenSource end = new();
    private readonly Task listening;

    /// <param name="folder">The data folder of the running game, after which the pipe is named.</param>
    /// <param name="take">Called on the main thread.</param>
    public LinkDoor(string folder, Action<string> take) => listening = Task.Run(() => Listen(NameOf(folder), take));

    private static string NameOf(string folder) =>
        "strovia-" + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(Path.GetFullPath(folder))))[..16];

    private async Task Listen(string name, Action<string> take)
    {
        try
        {
            while (!end.IsCancellationRequested)
            {
                await using var door = new NamedPipeServerStream(name, PipeDirection.In, 1, PipeTransmissionMode.Byte,
                    PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly);
                await door.WaitForConnectionAsync(end.Token);
                string link = await Read(door);
                if (link.StartsWith(Program.LinkScheme, StringComparison.Ordinal)) World.Post(() => take(link));
            }
        }
        catch (OperationCanceledException) { }
        catch (Exception e)                                     // such as a SocketException without a folder for temporary files
        {
            World.Post(() => Services.Log.Line("Links can't be passed to this game, so each starts another one: " + e.Message));
        }
    }

    /// <summary>Empty for a client that sends nothing in time.</summary>
    private async Task<string> Read(NamedPipeServerStream door)
    {
        var text = new byte[LongestLink];
        using var patience = CancellationTokenSource.CreateLinkedTokenSource(end.Token);
        patience.CancelAfter(Patience);
        try
        {
            return Encoding.UTF8.GetString(text, 0, await door.ReadAtLeastAsync(text, text.Length, throwOnEndOfStream: false, patience.Token));
        }
        catch (OperationCanceledException)
        {
            return "";
        }
    }

    /// <summary>Sends a link to the game that uses this data folder. False when none is running.</summary>
    public static bool Pass(string folder, string link)
    {
        try
        {
            using var door = new NamedPipeClientStream(".", NameOf(folder), PipeDirection.Out, PipeOptions.CurrentUserOnly);
            door.Connect(Patience);
            door.Write(Encoding.UTF8.GetBytes(link));
            return true;
        }
        catch (Exception)                                       // nobody listens, or there is no folder in which anybody could
        {
            return false;
        }
    }

    public void Dispose()
    {
        end.Cancel();
        listening.Wait();
        end.Dispose();
    }
}
