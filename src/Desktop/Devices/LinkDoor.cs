using System.IO.Pipes;
using System.Security.Cryptography;
using System.Text;
using Strovia.Engine;

namespace Strovia.Desktop.Devices;

/// <summary>A link starts the program anew. When the player has the game open already, that one gets the link and the new one ends.</summary>
internal sealed class LinkDoor : IDisposable
{
    private const int LongestLink = 2000, Patience = 500;

    private readonly CancellationTokenSource end = new();
    private readonly Task listening;

    /// <param name="folder">Where the running game saves. Each has its own.</param>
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
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            World.Post(() => Services.Log.Line("Links start a game of their own: " + e.Message));
        }
    }

    /// <summary>Empty for a visitor who says nothing.</summary>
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

    /// <summary>Hands a link to the game that saves in a folder. False when none is open.</summary>
    public static bool Pass(string folder, string link)
    {
        try
        {
            using var door = new NamedPipeClientStream(".", NameOf(folder), PipeDirection.Out, PipeOptions.CurrentUserOnly);
            door.Connect(Patience);
            door.Write(Encoding.UTF8.GetBytes(link));
            return true;
        }
        catch (Exception e) when (e is TimeoutException or IOException or UnauthorizedAccessException)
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
