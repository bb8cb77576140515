namespace Strovia.Game.stage;

/// <summary>What somebody can stand on.</summary>
public static class Ground
{
    private const float LowestPlatform = -3;

    extension(Common)
    {
        /// <summary>
        /// The ground below a point. A moving platform wins over everything between. Without ground it is the point moved down by the
        /// distance, so a negative distance gives a point above: moves place their effects so.
        /// </summary>
        public static Vec3 getGroundPos(Vec3 position, float distance)
        {
            Vec3 platform = MovingPlatform.getGroundPosAll(position);
            if (platform.y > LowestPlatform) return platform;
            return Common.Ray(position, -Vec3.Up, Common.layerMask, distance, out Vec3 hit, out _) ? Common.snapVec(hit) : position - Vec3.Up * distance;
        }
    }
}
