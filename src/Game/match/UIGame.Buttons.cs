namespace Strovia.Game.match;

public partial class UIGame
{
    public void btnPause() => throw new NotImplementedException();
    public void btnSwap() => throw new NotImplementedException();
    public void btnJoin() => throw new NotImplementedException();
    public void btnMute() => Multi.sendMsg("Disabled Voice Chat");
    public void btnUnmute() => Multi.sendMsg("Enabled Voice Chat");
    public void btnHitbox() => throw new NotImplementedException();
    public void UpdateDisplayCtr() => throw new NotImplementedException();
}
