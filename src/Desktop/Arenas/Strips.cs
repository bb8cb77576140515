namespace Strovia.Desktop.Arenas;

/// <summary>Into which strips a tile is cut to bend what it shows.</summary>
internal enum Strips { None, Across, Upright }
