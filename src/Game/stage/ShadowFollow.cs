namespace Strovia.Game.stage;

/// <summary>The shadow of a moving platform: the higher it floats, the smaller and lighter.</summary>
public sealed class ShadowFollow : Component
{
    public Node? platform;
    public float shadowYPosition, floorYPosition;
    public float minXScale = 0.4f, maxXScale = 0.8f, scaleFactor = -0.05f, yScaleFactorMultiplier = 2;
    public float minOpacity = 0.3f, maxOpacity = 1, opacityScaleFactor = 0.05f;

    public override void OnFrame()
    {
        if (!Exists(platform)) return;
        Vec3 platformPos = platform.Position;
        float height = Math.Abs(platformPos.y - floorYPosition), width = Math.Clamp(maxXScale + height * scaleFactor, minXScale, maxXScale);
        node.Position = new(platformPos.x, shadowYPosition, node.Position.z);
        node.LocalScale = new(width, yScaleFactorMultiplier * width, node.LocalScale.z);
        SpriteRenderer shadow = Get<SpriteRenderer>();
        shadow.Color = shadow.Color.WithAlpha(Math.Clamp(maxOpacity - height * opacityScaleFactor, minOpacity, maxOpacity));
    }
}
