namespace Strovia.Engine;

public sealed class Button : Selectable
{
    private List<Action> handlers = [];

    public void OnClick(Action handler) => handlers.Add(handler);
    public void SetClick(Action handler) { handlers.Clear(); handlers.Add(handler); }
    public void Click() { foreach (Action h in handlers.ToArray()) h(); }
    public override void Press() => Click();
    protected override void OnCloned() => handlers = [.. handlers];
}
