namespace Strovia.Engine;

/// <summary>Whatever lies below this node is seen and touched only within its rectangle.</summary>
public sealed class ClipArea : Component;
