namespace Strovia.Game.ui;

/// <summary>Shows a button of the gamepad, or the key that does the same while no gamepad is in use.</summary>
public sealed class KeySign : Component
{
    public string Button = "A";

    public override void OnFrame() => Get<Skin>().Name = HolCtrlUI.IsGamepadsPressed() ? Button : KeyOf(Button);

    private static string KeyOf(string button) => button switch
    {
        "A" => "N",
        "B" => "M",
        "X" => "H",
        "Y" => "J",
        "L" => "Q",
        "R" => "E",
        _ => button,
    };
}
