namespace Strovia.Game.ui;

/// <summary>Marks what shows a dragging finger.</summary>
public sealed class btnDragAnim : Component;
