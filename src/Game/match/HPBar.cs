namespace Strovia.Game.match;

public partial class HPBar : Component
{
    public Vec3 GetBarPos() => node.Position;
    public void updateBadge() { }
}
