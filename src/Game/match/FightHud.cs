namespace Strovia.Game.match;

/// <summary>Writes the values of the match to the nodes of the fight's screen. A node that isn't there is skipped.</summary>
public sealed class FightHud : IFightHud
{
    public Node CreateScreen(string name) => HudLayout.Build(name);

    public void SetVisible(string path, bool isVisible)
    {
        if (FindNode(path) is { } node) node.Active = isVisible;
    }

    public void SetText(string path, string text)
    {
        if (FindNode(path)?.Get<Text>() is { } label) label.Value = text;
    }

    /// <summary>Numbers change in every frame, so only visible ones are turned into text.</summary>
    public void SetNumber(string path, int value)
    {
        if (FindNode(path) is { IsShown: true } node && node.Get<Text>() is { } label) label.Value = value.ToString();
    }

    public void SetFill(string path, float share)
    {
        if (FindNode(path)?.Get<ControlStyle>() is { } meter) meter.FillAmount = share;
    }

    public void Stretch(string path, float scaleX)
    {
        if (FindNode(path) is { } node) node.LocalScale = new(scaleX, 1, 1);
    }

    public void ShowCombo(GameObj? attacker, GameObj victim) => UIGame.showCombo(attacker, victim);
    public void Refresh() => UIGame.UpdateDisplay();
    public void ClearLog() => UIGame.clearLog();

    private static Node? FindNode(string path) => Exists(UIGame.instance) ? UIGame.instance.node.Find(path) : null;
}
