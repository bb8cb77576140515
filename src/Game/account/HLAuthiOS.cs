namespace Strovia.Game.account;

/// <summary>This platform needs nothing of its own yet.</summary>
public sealed class HLAuthiOS : Component;
