namespace Strovia.Game.fight;

public partial class HolCtrl
{
    public static bool isAnyKeyboardPressed()
    {
        foreach (string key in (ReadOnlySpan<string>)["A", "D", "W", "S", "Q", "E", "N", "M", "H", "J", "K", "Up", "Down", "Left", "Right"])
            if (Services.Input.KeyHeld(key)) return true;
        return false;
    }
}
