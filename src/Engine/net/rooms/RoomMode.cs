namespace Strovia.Engine;

/// <summary>Auto and Shared open the room when there is none of that name; Client only enters an existing one.</summary>
public enum RoomMode { Auto, Shared, Client }
