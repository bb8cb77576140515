namespace Strovia.Engine;

public sealed class Button : Selectable
{
    private List<Action> handlers = [];

    /// <summary>It goes on by one with every press, as digits and arrows do. However fast they come, each counts.</summary>
    public bool IsStep;

    /// <summary>It costs something, and nobody presses it by going on: the selection never begins here.</summary>
    public bool IsDear;

    /// <summary>It costs something though the selection begins here, so a key that was pressed on and on doesn't mean it.</summary>
    public bool NeedsRest;

    /// <summary>Clicks that go on from the screen before don't mean this one, which has only come to lie under the pointer.</summary>
    public bool NeedsAim;

    public void OnClick(Action handler) => handlers.Add(handler);
    public void SetClick(Action handler) { handlers.Clear(); handlers.Add(handler); }
    public void Click() { foreach (Action h in handlers.ToArray()) h(); }
    public override void Press() => Click();
    protected override void OnCloned() => handlers = [.. handlers];
}
