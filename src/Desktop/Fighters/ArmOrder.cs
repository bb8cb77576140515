namespace Strovia.Desktop.Fighters;

/// <summary>The drawing order of the arms: some poses show the far one in front of the body, or the near one behind the head to free the face.</summary>
internal static class ArmOrder
{
    public const int Count = 4;
    private const int FarFirst = 1, NearBehind = 2;

    public static int Of(Pose pose) => (pose[Column.FarArmFirst] > 0 ? FarFirst : 0) + (pose[Column.NearArmBehind] > 0 ? NearBehind : 0);

    public static float Layer(Joint joint, int layer, int order) => joint switch
    {
        Joint.FarUpperArm or Joint.FarForearm or Joint.FarHand when (order & FarFirst) != 0 => layer + 44,
        Joint.UpperArm or Joint.Forearm or Joint.Hand when (order & NearBehind) != 0 => 57 + (layer - 80) * .1f,
        _ => layer,
    };
}
