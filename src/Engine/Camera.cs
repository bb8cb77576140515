namespace Strovia.Engine;

/// <summary>An eye at its node, looking away from the viewer (along z). The scene lies at z = 0.</summary>
public sealed class Camera : Component
{
    /// <summary>Height of the view as an angle, in degrees.</summary>
    public float FieldOfView = 30;

    /// <summary>It shows exactly this place, since something on the screen stands there: in a narrow window it sees past the ends of the scenery.</summary>
    public bool IsFixed;

    /// <summary>Height of the view at a distance of 1.</summary>
    public float Spread => 2 * FixedMath.SinDeg(FieldOfView / 2) / FixedMath.CosDeg(FieldOfView / 2);

    /// <summary>Height in world units of what the camera sees of the scene.</summary>
    public float ViewHeight => -node.Position.z * Spread;
}
