using System.Numerics;
using Strovia.Desktop.Drawing;

namespace Strovia.Desktop.Arenas;

/// <summary>
/// How an element of scenery moves (arenas.md, section 4). Most move as a whole; light beams, flags and water are cut into strips that move
/// separately: with software rendering, upright rectangles take a third of the time of rotated ones.
/// </summary>
internal sealed class SceneryMotion
{
    private enum Kind { Turn, Sweep, Drift, Fall, Flicker, Blink, Flash, Scroll, Hop, Wave, Flutter, Follow }

    private readonly Kind kind;
    private readonly Vector2 pivot;
    private readonly float amount, phase;

    private SceneryMotion(Kind kind, Element e, float amount, float repeatDistance = 0)
    {
        this.kind = kind;
        this.amount = amount;
        RepeatDistance = repeatDistance;
        pivot = new(e["x"], -e["y"]);
        phase = GetNoise(pivot.X, e["row"]);       // a lamp and its beam stay together
        if (kind != Kind.Hop) return;
        var (firstSeat, seatSpacing) = e.GetSeats(e.GetInt("row", 0));
        (FirstStripStart, StripWidth) = (firstSeat - seatSpacing / 2, seatSpacing);
    }

    /// <summary>The element repeats itself after so many units, sideways or, if it falls, downward; 0 if it doesn't.</summary>
    public float RepeatDistance { get; }
    public bool IsRepeating => RepeatDistance > 0;
    public bool IsFalling => kind == Kind.Fall;

    /// <summary>Every other copy is a mirror image, so that hills and houses meet at the seam.</summary>
    public bool HasMirroredCopies { get; private init; }

    private float LoopDistance => HasMirroredCopies ? 2 * RepeatDistance : RepeatDistance;

    public bool IsRotating => kind == Kind.Turn;

    public StripDirection StripDirection =>
        kind switch { Kind.Sweep => StripDirection.Horizontal, Kind.Wave or Kind.Flutter or Kind.Hop => StripDirection.Vertical, _ => StripDirection.None };

    /// <summary>Where the strips begin, and their width, in units. A crowd is cut between the seats.</summary>
    public float FirstStripStart { get; }
    public float StripWidth { get; } = .08f;

    /// <summary>It is left out for players with a slow computer.</summary>
    public bool IsOptional => kind is Kind.Hop or Kind.Fall or Kind.Drift or Kind.Wave;

    /// <summary>The thing of the arena that it moves with.</summary>
    public string? FollowedNodeName { get; private init; }

    /// <summary>The motion of an element; null when it rests.</summary>
    /// <param name="scrollSpeed">Scroll speed of its layer in units a second.</param>
    /// <param name="hasText">The layer contains text, so it can't be mirrored.</param>
    public static SceneryMotion? FromElement(Element e, float parallax, float scrollSpeed, bool hasText)
    {
        if (e.Has("on")) return new(Kind.Follow, e, 0) { FollowedNodeName = e.GetText("on") };
        if (scrollSpeed > 0 && e.Kind != "sky") return new(Kind.Scroll, e, -scrollSpeed, repeatDistance: hasText ? 26 : 28) { HasMirroredCopies = !hasText };
        if (e.Has("turn")) return new(Kind.Turn, e, e["turn"]);
        if (e.Has("sway")) return new(Kind.Sweep, e, e["sway"]);
        return e.Kind switch
        {
            "crowd" => new(e.Has("lights") && e["lights"] == 1 ? Kind.Flash : Kind.Hop, e, .05f),
            "beam" or "spot" => new(Kind.Sweep, e, 4),
            "clouds" or "cloud" => new(Kind.Drift, e, .05f * (1 + 4 * parallax), repeatDistance: 26),
            "dots" when e["y2"] > e["y1"] => new(Kind.Fall, e, e.Has("rise") ? -.3f : .3f, repeatDistance: e["y2"] - e["y1"]),
            "torch" => new(Kind.Flicker, e, .08f),
            "liquid" => new(Kind.Wave, e, .03f),
            "flags" => new(Kind.Flutter, e, .035f),
            "disc" when e.Has("g") && e["r"] < .15f => new(Kind.Blink, e, 0),
            _ => null,
        };
    }

    /// <summary>Elements that do the same can be baked together.</summary>
    public bool CanMerge(SceneryMotion other) => kind == other.kind && kind is Kind.Scroll or Kind.Drift or Kind.Flutter or Kind.Follow
        && (amount, RepeatDistance, HasMirroredCopies, FollowedNodeName) == (other.amount, other.RepeatDistance, other.HasMirroredCopies,
        other.FollowedNodeName);

    public float GetOpacity(double seconds) => kind switch
    {
        Kind.Blink when (seconds + phase) % 1 < .3f => 0,
        Kind.Flash when (seconds + phase) % 1 > .08f => 0,
        _ => 1,
    };

    /// <summary>Where the whole element is; units as on a canvas, y downward.</summary>
    public Matrix3x2 GetTransform(double seconds) => kind switch
    {
        Kind.Turn => Matrix3x2.CreateRotation((float)(amount * seconds % 360) * MathF.PI / 180, pivot),
        Kind.Drift or Kind.Scroll => Matrix3x2.CreateTranslation(WrapDistance(amount * seconds), 0),
        Kind.Fall => Matrix3x2.CreateTranslation(.1f * Shapes.SinDegrees(70 * seconds), WrapDistance(amount * seconds)),
        Kind.Flicker => Matrix3x2.CreateScale(1 + amount * (2 * GetNoise((float)Math.Floor(seconds / .08f), phase) - 1), pivot),
        _ => Matrix3x2.Identity,
    };

    private float WrapDistance(double distance) => (float)(distance - Math.Floor(distance / LoopDistance) * LoopDistance);

    /// <summary>The offset of a strip, or of one of its edges, from where it was baked.</summary>
    /// <param name="excitement">How high spectators jump.</param>
    public Vector2 GetStripOffset(Vector2 point, double seconds, float excitement) => kind switch
    {
        Kind.Hop => new(0, -amount * excitement * GetHopHeight(seconds, GetNoise(MathF.Round(point.X * 16), phase))),
        // A shear: like a small rotation, but horizontal lines stay horizontal.
        Kind.Sweep => new((pivot.Y - point.Y) * amount * MathF.PI / 180 * Shapes.SinDegrees(60 * seconds + 360 * MathF.Round(phase * 4) / 4), 0),
        Kind.Wave => new(0, amount * (float)(.6f * Math.Sin(2.5f * point.X + 2 * seconds) + .4f * Math.Sin(1.1f * point.X - seconds))),
        _ => new(amount * Shapes.SinDegrees(120 * seconds + 70 * point.X), amount * .4f * Shapes.SinDegrees(120 * seconds + 50 * point.X + 90)),
    };

    private static float GetHopHeight(double seconds, float noise) => MathF.Abs(Shapes.SinDegrees(180 * (seconds / (.5f + .4f * noise) + noise)));

    private static float GetNoise(float x, float y)
    {
        float value = MathF.Sin(x * 12.9898f + y * 78.233f) * 437.5853f;
        return value - MathF.Floor(value);
    }
}
