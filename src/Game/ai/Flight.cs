namespace Strovia.Game.ai;

/// <summary>How bosses fly.</summary>
internal static class Flight
{
    /// <summary>The ground below the opponent, but never the bottom of a pit.</summary>
    public static Vec3 GetGroundBelow(GameObj foe) => new(foe.groundPos.x, Math.Max(foe.groundPos.y, 0));

    /// <summary>Velocity toward the target, slowing down near it.</summary>
    public static Vec3 GetVelocityToDestination(Player p, float maxSpeed = float.MaxValue)
    {
        Vec3 velocity = 0.03f * (p.tempVec - p.Position);
        return Math.Abs(velocity.x) > maxSpeed ? maxSpeed * velocity.Normalized() : velocity;
    }
}
