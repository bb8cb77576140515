namespace Strovia.Game.online;

public partial class uiEndCoop : Component
{
    public static uiEndCoop instance;
    public void doFinish() => uiFade.fadeAndLoad("uiTitle", node);
}
