namespace Strovia.Game.match;

/// <summary>The small sign of a perfectly timed reversal. A health bar that made room for it comes back afterwards.</summary>
public class txtFramePerfect : Component
{
    private const int Steps = 50;

    public HPBar hpBar;
    private int age;

    public override void OnStep()
    {
        if (++age >= Steps) Destroy(node);
    }

    public override void OnDestroy()
    {
        if (Exists(hpBar)) hpBar.node.Active = true;
    }
}
