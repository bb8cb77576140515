namespace Strovia.Game.ui;

/// <summary>Holds an animation back at the start.</summary>
public sealed class PauseAnimation : Component
{
    public Animator animator;
    public int delayInFrames;

    public override void OnStart()
    {
        if (!Exists(animator)) return;
        float speed = animator.Speed == 0 ? 1 : animator.Speed;
        animator.Speed = 0;
        Later(this, delayInFrames / (double)Services.Device.FrameRate, () => animator.Speed = speed);
    }
}
