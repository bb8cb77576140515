namespace Strovia.Engine;

/// <summary>Which part of the scene a canvas covers.</summary>
public enum CanvasDepth { CoversAll, BehindFigures, BelowTexts }
