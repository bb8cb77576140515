namespace Strovia.Game.match;

/// <summary>What lies over the arena grows faint while a fighter is behind it.</summary>
public sealed class ShinesThrough : Component
{
    private const float Faint = .4f, Steps = 6;

    /// <summary>The parts that would hide him, by name.</summary>
    public string[] Plates = [];

    public override void OnStep()
    {
        CanvasGroup group = Get<CanvasGroup>();
        float most = (1 - Faint) / Steps, goal = HidesSomebody() ? Faint : 1;
        group.Alpha += Math.Clamp(goal - group.Alpha, -most, most);
    }

    private bool HidesSomebody()
    {
        foreach (string plate in Plates)
            if (HidesSomebody(node.Part<Rect>(plate))) return true;
        return false;
    }

    /// <summary>A fighter is behind that control, or would be if it lay elsewhere.</summary>
    public static bool HidesSomebody(Rect plate, Vec2 elsewhere = default)
    {
        Vec2 from = plate.Point(0, 0) + elsewhere, to = plate.Point(1, 1) + elsewhere;
        foreach (GameObj fighter in GameObj.fighterList)
            if (Exists(fighter.objVisual) && fighter.objVisual.Get<Figure>() is { node.ActiveInTree: true, Seen: var area }
                && area.To.x > from.x && area.From.x < to.x && area.To.y > from.y && area.From.y < to.y) return true;
        return false;
    }
}
