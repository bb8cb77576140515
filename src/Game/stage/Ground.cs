namespace Strovia.Game.stage;

/// <summary>Finds the ground on which fighters and things stand.</summary>
public static class Ground
{
    private const float MinPlatformY = -3;

    extension(Common)
    {
        /// <summary>
        /// The ground below a point. A moving platform counts before any other ground. Without ground it is the point moved down by the distance;
        /// moves use this with a negative distance to place effects above a point.
        /// </summary>
        public static Vec3 getGroundPos(Vec3 position, float distance) => Common.getGroundPos(position, distance, position.y);

        /// <param name="maxOneWayPlatformY">
        /// Platforms that can be jumped through from below only count up to this height; solid ground counts from the point down.
        /// </param>
        public static Vec3 getGroundPos(Vec3 position, float distance, float maxOneWayPlatformY)
        {
            Vec3 platformPos = MovingPlatform.getGroundPosAll(new(position.x, Math.Min(position.y, maxOneWayPlatformY), position.z));
            if (platformPos.y > MinPlatformY) return platformPos;
            bool hasGround = Common.Raycast(position, -Vec3.Up, Common.layerMask, distance, out Vec3 groundPos, out _, maxOneWayPlatformY);
            return hasGround ? Common.snapVec(groundPos) : position - Vec3.Up * distance;
        }
    }
}
