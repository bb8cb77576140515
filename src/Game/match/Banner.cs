namespace Strovia.Game.match;

/// <summary>Words on a band that flies in from the left, stays and leaves to the right. The animator above sets the pose, from the game clock.</summary>
public sealed class Banner : Component
{
    private const float EntryFrames = 8, PopStartFrame = 3, PopFrames = 7, PopSize = 1.6f, SlideDistance = 1800;
    private const float ReadFrames = 32, ShrinkFrames = 12, ShrunkenSize = .58f, MaxRise = 96, RiseBelowBars = 40;

    /// <summary>Length of the whole clip in frames, and the frames between which the band is seen.</summary>
    public float ClipFrames, StartFrame, EndFrame;
    public bool HasShake;
    /// <summary>Once they have been read, the words shrink and move up, so that they don't cover fighters in the air.</summary>
    public bool CanShrink;

    /// <summary>Darkens the fight behind the band, and fades in and out with it.</summary>
    public CanvasGroup? Veil;

    private Animator? animator;
    private Vec2 textPosition;
    private float bandY;

    public override void OnStart()
    {
        animator = node.GetInParents<Animator>();
        textPosition = node.Part<Rect>("txt").Position;
        bandY = node.Part<Rect>("band").Position.y;
        UpdatePose();
    }

    public override void OnFrame() => UpdatePose();

    private void UpdatePose()
    {
        Rect band = node.Part<Rect>("band"), textRect = node.Part<Rect>("txt");
        float elapsedFrames = (animator?.Progress ?? 0) * ClipFrames - StartFrame, framesLeft = EndFrame - StartFrame - elapsedFrames;
        Get<CanvasGroup>().Alpha = textRect.Get<CanvasGroup>().Alpha = elapsedFrames >= 0 && framesLeft > 0 ? 1 : 0;
        float entryShare = Math.Clamp(elapsedFrames / EntryFrames, 0, 1), exitShare = Math.Clamp(framesLeft / EntryFrames, 0, 1);
        Veil?.Alpha = Math.Min(entryShare, exitShare);
        float slideX = SlideDistance * ((1 - exitShare) * (1 - exitShare) - (1 - entryShare) * (1 - entryShare));
        float shrinkShare = CanShrink ? Math.Clamp((elapsedFrames - ReadFrames) / ShrinkFrames, 0, 1) : 0;
        shrinkShare *= shrinkShare * (3 - 2 * shrinkShare);
        float riseY = shrinkShare * (Global.isArcade || Global.isPVP ? RiseBelowBars : MaxRise);
        band.Position = new(slideX, bandY + riseY);
        band.node.LocalScale = new(1, 1 - (1 - ShrunkenSize) * shrinkShare, 1);
        float popShare = Math.Clamp((elapsedFrames - PopStartFrame) / PopFrames, 0, 1);
        float size = popShare <= 0 ? 0 : (1 + (PopSize - 1) * (1 - popShare) * (1 - popShare)) * (1 - (1 - ShrunkenSize) * shrinkShare);
        textRect.node.LocalScale = new(size, size, 1);
        textRect.Position = textPosition + new Vec2(exitShare < 1 ? slideX : 0, riseY) + GetShakeOffset(elapsedFrames);
    }

    private Vec2 GetShakeOffset(float elapsedFrames)
    {
        const float MaxStrength = 14, FadeFrames = 60;
        float strength = HasShake ? MaxStrength * Math.Max(0, 1 - elapsedFrames / FadeFrames) : 0;
        return strength == 0 ? default : new(strength * DeterministicMath.Sin(elapsedFrames * 2.1f), strength * DeterministicMath.Sin(elapsedFrames * 3.3f));
    }
}
