namespace Strovia.Game.match;

public partial class HPBar
{
    public void updateBadge() { }
}
