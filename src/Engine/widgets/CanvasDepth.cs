namespace Strovia.Engine;

/// <summary>What of the scene a canvas covers.</summary>
public enum CanvasDepth { CoversAll, BehindFigures, InFrontOfFigures }
