namespace Strovia.Engine;

/// <summary>Auto and shared open the room when there is none of that name; a client only enters one that is there.</summary>
public enum RoomMode { EnterOrOpen, Shared, EnterOnly }
