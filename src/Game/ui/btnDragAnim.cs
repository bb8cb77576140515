namespace Strovia.Game.ui;

/// <summary>Marks the picture of a dragging finger.</summary>
public sealed class btnDragAnim : Component;
