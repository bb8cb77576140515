namespace Strovia.Game.stage;

/// <summary>Swing doors that open when a fighter enters and close again.</summary>
public sealed class Doors : Component
{
    private const int OpeningFrames = 30, StayOpenFrames = 60, ClosingFrames = 40;
    private const float OpenAngle = 80;

    private int swingFrame = OpeningFrames + StayOpenFrames + ClosingFrames;

    public void Open() => swingFrame = 0;

    public override void OnStep()
    {
        if (swingFrame >= OpeningFrames + StayOpenFrames + ClosingFrames) return;
        swingFrame++;
        float openShare = Math.Clamp(Math.Min(swingFrame / (float)OpeningFrames,
            (OpeningFrames + StayOpenFrames + ClosingFrames - swingFrame) / (float)ClosingFrames), 0, 1);
        foreach (Node door in node.Children) door.LocalEuler.y = OpenAngle * openShare * (2 - openShare);
    }
}
