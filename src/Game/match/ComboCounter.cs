namespace Strovia.Game.match;

/// <summary>
/// The combo counter. The number pops at each hit, and the block slides out sideways at the end. It moves aside when it covers a fighter.
/// </summary>
public sealed class ComboCounter : Component
{
    private const int PopSteps = 5, ExitSteps = 10;
    /// <summary>Steps for which it covers a fighter before it moves, so that it stays when one only jumps past.</summary>
    private const int MoveDelay = 15;
    /// <summary>Frame of a knock-out or time-over from which the big banner needs the place.</summary>
    private const int BannerFrame = 45;
    private const float PopSize = 1.5f, SlideDistance = 400, GapBelowConnectionDisplay = 6;

    /// <summary>-1 leaves to the left, 1 to the right.</summary>
    public int ExitDirection;

    private const float MoveSpeed = 24;
    /// <summary>Offsets from the usual place: higher, none, lower, further in. The first that covers nobody is taken.</summary>
    private static readonly Vec2[] candidateOffsets = [new(0, 110), default, new(0, -130), new(300, 110), new(300, 0), new(600, 110)];

    private Vec2 homePos, offset, targetOffset;
    private int stepsSinceHit, durationSteps, coveringSteps;

    public override void OnCreate() => homePos = Get<Rect>().Position;

    public void ShowHit(int steps)
    {
        if (stepsSinceHit >= durationSteps) offset = targetOffset = FindFreeOffset();    // a new combo begins where it covers nobody
        (stepsSinceHit, durationSteps) = (0, steps);
    }

    public override void OnStep()
    {
        stepsSinceHit++;
        if (uiFrameManager.isGameOver() && uiFrameManager.stateFrame >= BannerFrame) durationSteps = Math.Min(durationSteps, stepsSinceHit + ExitSteps);
        float popScale = 1 + (PopSize - 1) * Math.Max(0, 1 - stepsSinceHit / (float)PopSteps);
        node.Part("txt").LocalScale = new(popScale, popScale, 1);
        float exitShare = Math.Clamp((stepsSinceHit - durationSteps + ExitSteps) / (float)ExitSteps, 0, 1);
        coveringSteps = IsFree(targetOffset) ? 0 : coveringSteps + 1;
        if (coveringSteps > MoveDelay) targetOffset = FindFreeOffset();
        Vec2 delta = targetOffset - offset;
        float length = MathF.Sqrt(delta.x * delta.x + delta.y * delta.y);
        offset += length > MoveSpeed ? delta * (MoveSpeed / length) : delta;
        Get<Rect>().Position = HomeBelowConnectionDisplay + offset * (1 - exitShare * exitShare) + new Vec2(ExitDirection * SlideDistance * exitShare * exitShare, 0);
    }

    private Vec2 FindFreeOffset()
    {
        foreach (Vec2 candidate in candidateOffsets)
        {
            Vec2 mirrored = new(-ExitDirection * candidate.x, candidate.y);
            if (!(IsUnderPanels && candidate.y > 0) && IsFree(mirrored)) return mirrored;
        }
        return targetOffset;
    }

    private bool IsFree(Vec2 candidate) => !OcclusionFade.IsHidingFighter(Get<Rect>(), HomeBelowConnectionDisplay + candidate - Get<Rect>().Position);

    private bool IsUnderPanels => Global.isArcade || Global.isPVP || IsUnderConnectionDisplay;

    private bool IsUnderConnectionDisplay => ExitDirection < 0 && netplayPulse.BottomY != null;

    /// <summary>The usual place, or as far below it as the list of a room's players reaches.</summary>
    private Vec2 HomeBelowConnectionDisplay
    {
        get
        {
            if (!IsUnderConnectionDisplay) return homePos;
            Rect ownRect = Get<Rect>();
            float topY = Math.Max(ownRect.AtFraction(0, 1).y, ownRect.AtFraction(1, 1).y) + homePos.y - ownRect.Position.y;
            return homePos - new Vec2(0, Math.Max(0, topY + GapBelowConnectionDisplay - netplayPulse.BottomY!.Value));
        }
    }
}
