namespace Strovia.Game.stage;

/// <summary>A fighter looks battered once he has lost enough health, until the next round.</summary>
public sealed class SpriteSwap : Component
{
    /// <summary>Form of his figure when he is battered.</summary>
    public string sprite = "";
    /// <summary>At this share of his health; below 0 he never is by hits.</summary>
    public float hpRatio = -1;
    public string soundName = "", fxName = "";

    private bool isShown;

    public void reset()
    {
        isShown = false;
        Get<Figure>().Form = "";
    }

    public void OnHurt(Player p)
    {
        float share = p.hp / p.maxHP * (Global.currentStageInfo.isSeeSaw ? 2 : 1);
        if (isShown || hpRatio <= 0 || hpRatio < share) return;
        Common.PlayExplodeSound(soundName, GameCamera.SideOf(p.Place.x));
        Instantiate(fxName, Global.RootRoom(), p.Place + Vec3.Up);
        Show();
    }

    public void Show()
    {
        isShown = true;
        Get<Figure>().Form = sprite;
    }
}
