namespace Strovia.Engine;

/// <summary>The first two open the room when there is none of that name. Games and servers of other versions know the numbers.</summary>
public enum RoomMode { EnterOrOpen, Shared, EnterOnly }
