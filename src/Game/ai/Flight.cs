namespace Strovia.Game.ai;

/// <summary>How bosses fly.</summary>
internal static class Flight
{
    /// <summary>Speed that slows down toward the place he flies to.</summary>
    /// <param name="top">He is never faster.</param>
    public static Vec3 Toward(Player p, float top = float.MaxValue)
    {
        Vec3 speed = 0.03f * (p.tempVec - p.Place);
        return Math.Abs(speed.x) > top ? top * speed.Normalized() : speed;
    }
}
