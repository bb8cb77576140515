namespace Strovia.Engine;

/// <summary>While its node is the top modal, its keys can also be typed on the keyboard, without choosing a field first.</summary>
public sealed class Keypad(string signs, Action<char> press) : Component
{
    /// <summary>Types a sign; '\b' deletes. False for one that it doesn't have: that one is a menu key.</summary>
    internal bool Take(char sign)
    {
        if (sign != '\b' && !signs.Contains(sign, StringComparison.Ordinal)) return false;
        press(sign);
        return true;
    }
}
