namespace Strovia.Game.match;

/// <summary>
/// What lies over the arena grows faint while a fighter is behind it. For somebody who only passes it doesn't, and it stays faint for a while.
/// </summary>
public sealed class ShinesThrough : Component
{
    private const float Faint = .4f, Steps = 6;
    private const int Patience = 15, Stays = 100;
    /// <summary>Whose toes are behind it is still seen.</summary>
    private const float Toes = 30;

    /// <summary>The parts that would hide him, by name.</summary>
    public string[] Plates = [];

    /// <summary>Steps for which somebody has been behind it, or nobody.</summary>
    private int hides, free = Stays;
    private bool isFaint;

    public override void OnStep()
    {
        (hides, free) = HidesSomebody() ? (hides + 1, 0) : (0, free + 1);
        isFaint = hides > Patience || (isFaint && free < Stays);
        CanvasGroup group = Get<CanvasGroup>();
        float most = (1 - Faint) / Steps, goal = isFaint ? Faint : 1;
        group.Alpha += Math.Clamp(goal - group.Alpha, -most, most);
    }

    private bool HidesSomebody()
    {
        foreach (string plate in Plates)
            if (HidesSomebody(node.Part<Rect>(plate), deep: Toes)) return true;
        return false;
    }

    /// <summary>A fighter, or the bars above him, is that deep behind a control, or would be if it lay elsewhere.</summary>
    public static bool HidesSomebody(Rect plate, Vec2 elsewhere = default, float deep = 0)
    {
        const float bars = 30, ownBars = 64;
        Player? own = Player.GetMyPlayer();
        Vec2 from = plate.Point(0, 0) + elsewhere, to = plate.Point(1, 1) + elsewhere;
        foreach (GameObj fighter in GameObj.fighterList)
            if (Exists(fighter.objVisual) && fighter.objVisual.Get<Figure>() is { node.ActiveInTree: true, Seen: var area }
                && area.To.x > from.x + deep && area.From.x < to.x - deep && area.To.y + (fighter == own ? ownBars : bars) > from.y + deep && area.From.y < to.y - deep) return true;
        return false;
    }
}
