namespace Strovia.Game.match;

/// <summary>Hits in a row: the number springs at each one, and the whole block leaves sideways when they have ended.</summary>
public sealed class ComboCount : Component
{
    private const int PopSteps = 5, LeaveSteps = 10;
    /// <summary>Frame of a knock-out or time-over from which its huge words need the place.</summary>
    private const int MakesRoom = 45;
    private const float PopSize = 1.5f, Way = 400;

    /// <summary>-1 leaves to the left, 1 to the right.</summary>
    public int Side;

    private Vec2 home;
    private int sinceHit, ends;

    public override void OnCreate() => home = Get<Rect>().Position;

    public void Hit(int steps) => (sinceHit, ends) = (0, steps);

    public override void OnStep()
    {
        sinceHit++;
        if (uiFrameManager.isGameOver() && uiFrameManager.stateFrame >= MakesRoom) ends = Math.Min(ends, sinceHit + LeaveSteps);
        float pop = 1 + (PopSize - 1) * Math.Max(0, 1 - sinceHit / (float)PopSteps);
        node.Part("txt").LocalScale = new(pop, pop, 1);
        float gone = Math.Clamp((sinceHit - ends + LeaveSteps) / (float)LeaveSteps, 0, 1);
        Get<Rect>().Position = home + new Vec2(Side * Way * gone * gone, 0);
    }
}
