namespace Strovia.Game.match;

/// <summary>Plays the clip of its node from the start whenever it is shown.</summary>
public sealed class PlayOnShow : Component
{
    public float PlaybackSpeed = 1;

    public override void OnEnable() => Get<Animator>().Play("anim", PlaybackSpeed);
}
