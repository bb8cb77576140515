namespace Strovia.Game.ai;

/// <summary>How bosses fly.</summary>
internal static class Flight
{
    /// <summary>The ground below his opponent; nobody follows one into a pit.</summary>
    public static Vec3 GroundOf(GameObj foe) => new(foe.groundPos.x, Math.Max(foe.groundPos.y, 0));

    /// <summary>Speed that slows down toward the place he flies to.</summary>
    /// <param name="top">He is never faster.</param>
    public static Vec3 Toward(Player p, float top = float.MaxValue)
    {
        Vec3 speed = 0.03f * (p.tempVec - p.Place);
        return Math.Abs(speed.x) > top ? top * speed.Normalized() : speed;
    }
}
