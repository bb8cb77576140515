namespace Strovia.Game.stage;

/// <summary>Swing doors that open when a fighter enters and close again.</summary>
public sealed class Doors : Component
{
    private const int Opens = 30, Stays = 60, Closes = 40;
    private const float Angle = 80;

    private int frame = Opens + Stays + Closes;

    public void Open() => frame = 0;

    public override void OnStep()
    {
        if (frame >= Opens + Stays + Closes) return;
        frame++;
        float open = Math.Clamp(Math.Min(frame / (float)Opens, (Opens + Stays + Closes - frame) / (float)Closes), 0, 1);
        foreach (Node door in node.Children) door.LocalEuler.y = Angle * open * (2 - open);
    }
}
