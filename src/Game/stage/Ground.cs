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
        public static Vec3 getGroundPos(Vec3 position, float distance) => Common.getGroundPos(position, distance, position.y);

        /// <param name="highestThin">What one can jump up through counts up to this height, what is solid from the point on.</param>
        public static Vec3 getGroundPos(Vec3 position, float distance, float highestThin)
        {
            Vec3 platform = MovingPlatform.getGroundPosAll(new(position.x, Math.Min(position.y, highestThin), position.z));
            if (platform.y > LowestPlatform) return platform;
            bool found = Common.Ray(position, -Vec3.Up, Common.layerMask, distance, out Vec3 hit, out _, highestThin);
            return found ? Common.snapVec(hit) : position - Vec3.Up * distance;
        }
    }
}
