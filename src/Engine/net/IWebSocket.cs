namespace Strovia.Engine;

public enum SocketState { Connecting, Open, Closing, Closed }

/// <summary>A WebSocket connection for texts. Its events come on the main thread.</summary>
public interface IWebSocket
{
    SocketState State { get; }
    event Action? Opened;
    event Action<string>? Received;
    /// <summary>The connection has ended: status code and reason. A refused one closes with the HTTP status, a lost one with 1006.</summary>
    event Action<int, string>? Closed;
    void Connect();
    void Send(string text);
    void Close(int code = 0, string reason = "");
    /// <summary>Ends it at once without a close frame. After a network break that could still arrive, and look as if the player had left.</summary>
    void Abort();
}

/// <summary>Opens a connection to an address; tests replace it.</summary>
public delegate IWebSocket SocketFactory(string address);
