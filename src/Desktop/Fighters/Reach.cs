using System.Numerics;

namespace Strovia.Desktop.Fighters;

/// <summary>How far a fighter's outline reaches around the point where he stands, in local units, and how it is fitted into a box.</summary>
internal readonly record struct Reach(float Left, float Right, float Height)
{
    /// <summary>The farthest that a fighter is moved aside: he still stands on his podium.</summary>
    private const float MostAside = .45f;
    private const int Moments = 4;

    /// <summary>The reach over all moments of a clip.</summary>
    public static Reach Of(Outfit outfit, Fighter fighter, Clip clip)
    {
        var pose = new Pose();
        Reach whole = default;
        for (int i = 0; i < Moments; i++)
        {
            clip.At((float)i / Moments, outfit.Bones, pose);
            Reach now = Of(outfit, fighter, pose);
            whole = new(MathF.Min(whole.Left, now.Left), MathF.Max(whole.Right, now.Right), MathF.Max(whole.Height, now.Height));
        }
        return whole;
    }

    public static Reach Of(Outfit outfit, Fighter fighter, Pose pose)
    {
        outfit.Bones.Take(pose);
        When now = FigurePainter.Now(pose) | When.FacesRight;
        SKRect whole = SKRect.Empty;
        using var moved = new SKPath();
        foreach (Piece piece in outfit.Pieces.Where(p => (p.When & now) == p.When))
        {
            Matrix3x2 m = outfit.PlaceOf(piece.Joint);
            foreach (Body body in piece.Bodies.Where(static body => body.HasLine && !body.Path.IsEmpty))
            {
                body.Path.Transform(new SKMatrix(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1), moved);
                whole = SKRect.Union(whole, moved.TightBounds);
            }
        }
        const float Line = PiecePainter.SilhouetteLine;
        return new(whole.Left * fighter.Scale - Line, whole.Right * fighter.Scale + Line, whole.Bottom * fighter.Scale + Line);
    }

    public Reach Mirrored => new(-Right, -Left, Height);

    /// <summary>The scale at which the fighter fits into a box around his place, at most 1, and how far he then moves aside.</summary>
    public (float Size, float Aside) Within(Reach box)
    {
        float size = MathF.Min(1, MathF.Min(box.Height / Height, (box.Right - box.Left) / (Right - Left)));
        if (Left < 0) size = MathF.Min(size, (box.Left - MostAside) / Left);
        if (Right > 0) size = MathF.Min(size, (box.Right + MostAside) / Right);
        return (size, MathF.Max(0, box.Left - Left * size) + MathF.Min(0, box.Right - Right * size));
    }
}
