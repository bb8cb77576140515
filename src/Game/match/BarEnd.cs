namespace Strovia.Game.match;

/// <summary>Keeps its node at the end of the filled part of the meter above it.</summary>
public sealed class BarEnd : Component
{
    public override void OnFrame()
    {
        Rect rect = Get<Rect>();
        rect.AnchorMin = rect.AnchorMax = new(node.Parent!.Get<ControlStyle>()!.FillAmount, .5f);
        rect.Position = default;
    }
}
