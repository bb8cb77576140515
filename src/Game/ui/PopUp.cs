namespace Strovia.Game.ui;

/// <summary>
/// Lets its panel spring up whenever it is shown: small, a little too large, right. The darkness behind it fades in. A question does so again
/// when somebody presses keys without having read it.
/// </summary>
public sealed class PopUp : Component
{
    private const float Seconds = 0.2f, VeilSeconds = 0.16f, Start = 0.8f, Most = 1.06f;

    private float age;

    /// <summary>It has been there long enough to be noticed.</summary>
    public bool HasSprung => age >= Seconds;

    public override void OnEnable() => Spring();

    public void Spring()
    {
        age = 0;
        Pose();
    }

    public override void OnFrame()
    {
        if (age >= Seconds) return;
        age += FrameSeconds;
        Pose();
    }

    private void Pose()
    {
        float t = Math.Min(1, age / Seconds);
        float size = t < .6f ? Start + (Most - Start) * t / .6f : Most + (1 - Most) * (t - .6f) / .4f;
        node.LocalScale = new(size, size, 1);
        if (node.Find("veil")?.Get<Skin>() is { } veil) veil.Value = Math.Min(1, age / VeilSeconds);
    }
}
