namespace Strovia.Engine;

/// <summary>While its node lies on top, the signs of its keys can be typed too, without choosing a field first.</summary>
public sealed class Keypad(string signs, Action<char> press) : Component
{
    /// <summary>'\b' deletes. False for a sign that it doesn't have: that one is a menu key.</summary>
    internal bool Take(char sign)
    {
        if (sign != '\b' && !signs.Contains(sign, StringComparison.Ordinal)) return false;
        press(sign);
        return true;
    }
}
