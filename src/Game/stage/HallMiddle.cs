namespace Strovia.Game.stage;

/// <summary>Hangs in the middle of the hall, as far behind the ring as the screens there: so it never comes between them and the camera.</summary>
internal sealed class HallMiddle : Component
{
    private const float Depth = .22f;                       // of the layer "ramp" in look/arenas.txt

    public override void OnFrame()
    {
        if (Exists(GameCamera.instance)) node.LocalPosition.x = (1 - Depth) * GameCamera.instance.node.Position.x;
    }
}
