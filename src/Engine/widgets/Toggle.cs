namespace Strovia.Engine;

public sealed class Toggle : Selectable
{
    private bool on;
    public event Action<bool>? Changed;
    public bool On { get => on; set { if (on == value) return; on = value; Changed?.Invoke(value); } }
    public void SetSilently(bool value) => on = value;
    public override void Press() => On = !On;
}
