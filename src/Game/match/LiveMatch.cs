namespace Strovia.Game.match;

/// <summary>What a match does to the world around it when somebody really plays.</summary>
public sealed class LiveMatch : IMatchServices
{
    public void SaveRecord(bool sync) => Global.saveRecord(sync);
    public void Screenshot(string name) => Services.Device.Screenshot(name + ".png");
    public void LoadScreen(string name) => uiFade.fadeAndLoad(name, null, UIGame.instance.node, Global.rootRoom, null, null);
    public void ShowScreen(string name) => uiFade.fadeAndLoad(name, null);
    public void LeaveMatch() => LoadScreen("uiWorldMap");
    public void FadeIn() => uiFade.fadeIn();
    public void MatchResult(string id, bool won) { }
    public Guid NewId() => Guid.NewGuid();
    public void Log(string line) => Services.Log.Line(line);
}
