namespace Strovia.Desktop.Arenas;

/// <summary>How a tile is cut into strips, so that the picture on it can be bent.</summary>
internal enum StripDirection { None, Horizontal, Vertical }
