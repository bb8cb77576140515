namespace Strovia.Game.economy;

/// <summary>Where a platform wants the player asked before he is followed through other programs, this asks him. No platform of ours does.</summary>
public sealed class HLAttPermissionRequest : Component;
