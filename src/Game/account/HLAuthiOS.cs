namespace Strovia.Game.server;

/// <summary>This platform needs nothing of its own yet.</summary>
public sealed class HLAuthiOS : Component;
