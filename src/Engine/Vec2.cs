namespace Strovia.Engine;

/// <summary>A place or size on a flat surface: a canvas, a screen, a box.</summary>
public readonly record struct Vec2(float x, float y)
{
    public static Vec2 operator +(Vec2 a, Vec2 b) => new(a.x + b.x, a.y + b.y);
    public static Vec2 operator -(Vec2 a, Vec2 b) => new(a.x - b.x, a.y - b.y);
    public static Vec2 operator *(Vec2 a, float k) => new(a.x * k, a.y * k);
    public static implicit operator Vec3(Vec2 v) => new(v.x, v.y, 0);
}
