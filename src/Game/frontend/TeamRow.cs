namespace Strovia.Game.frontend;

/// <summary>Fighters who stand side by side on a screen and can be dragged. Positions are in world units.</summary>
public static class TeamRow
{
    private const float StandSeconds = 1.2f, Reach = .7f;
    private const int Wriggle = 25;
    /// <summary>Free height above the row, and practically unlimited width, in world units.</summary>
    private const float Headroom = 2.55f, Anywhere = 20;

    /// <summary>Adds a fighter to the row; null if the id is unknown.</summary>
    public static Node? Stand(Node row, string id, float size)
    {
        if (Instantiate("char" + id, row) is not { } fighter) return null;
        fighter.Name = id;
        SetSize(fighter, size);
        fighter.Add(new FigureRoom { Left = -Anywhere, Right = Anywhere, Height = Headroom });
        fighter.Part<Animator>().Play("stand", 1 / StandSeconds, Common.Rnd(1.0f), loop: true);
        return fighter;
    }

    public static void SetSize(Node fighter, float size)
    {
        float scale = RigData.BodyScale * size;
        fighter.LocalScale = new(scale, scale, 1);
    }

    /// <summary>Height of signs above a fighter's head.</summary>
    public static float TopOf(string id, float size) => Math.Min(Headroom, RigData.BarY(id) * size);

    /// <summary>Returns to the standing animation after a drag.</summary>
    public static void StandStill(Node fighter)
    {
        Animator animator = fighter.Part<Animator>();
        if (animator.Clip != "stand") animator.Play("stand", 1 / StandSeconds, Common.Rnd(1.0f), loop: true);
    }

    /// <summary>The foremost fighter under the pointer.</summary>
    public static Node? At(Node row, Vec2 canvasPoint, float size)
    {
        Vec3 place = row.ToLocal(canvasPoint);
        for (int i = row.Children.Count - 1; i >= 0; i--)
        {
            Node fighter = row.Children[i];
            if (Math.Abs(place.x - fighter.LocalPosition.x) < Reach * size && place.y > -.2f && place.y < RigData.BarY(fighter.Name) * size)
                return fighter;
        }
        return null;
    }

    /// <summary>A fighter who is being dragged wriggles.</summary>
    public static void Hold(Node? fighter) => fighter?.Get<Animator>()?.Play("hurt", 0, HeldRatio);

    /// <summary>Swings between 0 and 0.2 within 50 steps.</summary>
    public static float HeldRatio
    {
        get
        {
            float there = Common.frameCount % Wriggle / (float)Wriggle;
            return .2f * (Common.frameCount % (2 * Wriggle) < Wriggle ? there : 1 - there);
        }
    }
}
