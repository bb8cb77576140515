namespace Strovia.Engine;

public sealed class Toggle : Selectable
{
    private bool isOn;
    public event Action<bool>? Changed;
    public bool IsOn { get => isOn; set { if (isOn == value) return; isOn = value; Changed?.Invoke(value); } }
    public void SetSilently(bool value) => isOn = value;
    public override void Press() => IsOn = !IsOn;
}
