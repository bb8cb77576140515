namespace Strovia.Game.stage;

/// <summary>The root of a loaded arena. While it exists, fighters move on its ground.</summary>
public sealed class Arena(StageGeometry geometry) : Component
{
    public Arena() : this(new()) { }

    public StageGeometry Geometry { get; } = geometry;
    /// <summary>The arena has an audience that can be heard.</summary>
    public bool HasCrowd { get; init; }

    public override void OnCreate()
    {
        StageGeometry.Current = Geometry;
        Global.rootRoom = node;
    }
}
