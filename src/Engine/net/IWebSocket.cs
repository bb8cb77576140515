namespace Strovia.Engine;

public enum SocketState { Connecting, Open, Closing, Closed }

/// <summary>A line to a server that carries texts both ways. Its events come on the main thread.</summary>
public interface IWebSocket
{
    SocketState State { get; }
    event Action? Opened;
    event Action<string>? Received;
    /// <summary>The line is gone: status code and reason. A refused connection closes with the HTTP status, a lost one with 1006.</summary>
    event Action<int, string>? Closed;
    void Connect();
    void Send(string text);
    void Close(int code = 0, string reason = "");
    /// <summary>Ends it at once and without a goodbye, which the other side would hear after a break of the line.</summary>
    void Cut();
}

/// <summary>Makes a line to an address; tests put their own in its place.</summary>
public delegate IWebSocket SocketFactory(string address);
