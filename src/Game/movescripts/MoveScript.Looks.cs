namespace Strovia.Game.movescripts;

/// <summary>Entrances, and how the fighter is drawn while he does something special.</summary>
public abstract partial class MoveScript
{
    /// <summary>Hides him behind the masks of the arena, or shows him whole again.</summary>
    protected void Mask(MaskRule rule) => Outside.View.Mask(p, rule);

    /// <summary>An entrance of three seconds, during which the floor hides what is still below it.</summary>
    protected void RiseFromTheFloor()
    {
        if (f == 1) Mask(MaskRule.OutsideOnly);
        if (f == 151) Mask(MaskRule.Ignore);
    }

    /// <summary>Draws him behind (-1) or among (0) the arena's own pictures.</summary>
    protected void Order(int order) => Outside.View.Order(p, order);

    /// <summary>Does the camera keep him in the picture?</summary>
    protected void Framed(bool on)
    {
        if (p.Get<CameraTarget>() is { } target) target.Enabled = on;
    }

    protected void MoveTo(Vec3 place)
    {
        if (!Live) return;
        if (Exists(p.objVisual)) p.objVisual.Position = place;
        p.Place = place;
    }

    /// <summary>A boss waits at his own place, out of the picture, until it is his turn.</summary>
    protected void EnterAtBossPlace(double above = 0)
    {
        if (StageGeometry.Current.Marker("bossPos") is { } place) MoveTo(place + new Vec3(0, (float)above, 0));
        p.groundPos = p.node.Position;
        p.shadowPos = p.node.Position;
        Framed(false);
    }

    /// <summary>Machines show their dents after they hit the ground, and when they are thrown.</summary>
    protected void ShowDents()
    {
        if (Global.gameFrame == p.hurtFrame + 1 || (p.state == ST_VICTIMFLY && f == 1)) Outside.View.Damage(p);
    }
}
