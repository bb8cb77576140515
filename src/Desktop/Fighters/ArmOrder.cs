namespace Strovia.Desktop.Fighters;

/// <summary>The drawing order of the arms: some poses show the far one in front of the body, or the near one behind the head to free the face.</summary>
internal static class ArmOrder
{
    public const int Count = 4;
    private const int FarArmInFront = 1, NearArmBehind = 2;

    public static int GetOrder(Pose pose) =>
        (pose[PoseChannel.FarArmInFront] > 0 ? FarArmInFront : 0) + (pose[PoseChannel.NearArmBehind] > 0 ? NearArmBehind : 0);

    public static float GetLayer(Joint joint, int layer, int armOrder) => joint switch
    {
        Joint.FarUpperArm or Joint.FarForearm or Joint.FarHand when (armOrder & FarArmInFront) != 0 => layer + 44,
        Joint.UpperArm or Joint.Forearm or Joint.Hand when (armOrder & NearArmBehind) != 0 => 57 + (layer - 80) * .1f,
        _ => layer,
    };
}
