namespace Strovia.Engine;

/// <summary>
/// Which key of the keyboard does what. The player may change it; what isn't changed follows the factory keys. Keys are named as on an
/// American keyboard, wherever their letters are printed.
/// </summary>
public static class KeyMap
{
    /// <summary>How the settings begin. Earlier versions kept under the second what is printed on the key.</summary>
    private const string Prefix = "place_", Printed = "key_";

    private static readonly Dictionary<string, string> factory = new(StringComparer.Ordinal)
    {
        ["LEFT"] = "A",
        ["RIGHT"] = "D",
        ["UP"] = "W",
        ["DOWN"] = "S",
        ["A"] = "N",
        ["B"] = "M",
        ["X"] = "H",
        ["Y"] = "J",
        ["S"] = "K",
        ["L"] = "Q",
        ["R"] = "E",
        ["PAUSE"] = "Escape",
    };

    private static readonly Dictionary<string, string> keys = new(StringComparer.Ordinal);

    /// <summary>What these do in menus is the same on every keyboard, beside the chosen keys.</summary>
    private static readonly Dictionary<string, string> usual = new(StringComparer.Ordinal)
    {
        ["LEFT"] = "Left",
        ["RIGHT"] = "Right",
        ["UP"] = "Up",
        ["DOWN"] = "Down",
        ["SELECT"] = "Enter",
        ["BACK"] = WayOut,
        ["PAUSE"] = WayOut,
    };

    /// <summary>It leads back from everywhere, and can't be chosen for anything but a pause.</summary>
    public const string WayOut = "Escape";

    /// <summary>Every action that has a key of its own.</summary>
    public static IReadOnlyCollection<string> Actions => factory.Keys;

    /// <summary>
    /// The key of an action, by the names that <see cref="IInput"/> uses; "" for none. In menus A also selects and B goes back.
    /// </summary>
    public static string KeyOf(string action)
    {
        action = action switch { "SELECT" => "A", "BACK" => "B", _ => action };
        if (keys.TryGetValue(action, out string? key)) return key;
        if (!factory.TryGetValue(action, out string? first)) return "";
        return keys[action] = Services.Prefs.Has(Prefix + action) || !Services.Prefs.Has(Printed + action)
            ? Services.Prefs.Text(Prefix + action, first) : Services.Input.Printing(Services.Prefs.Text(Printed + action));
    }

    /// <summary>
    /// Whether somebody uses a key for an action. A usual one rests once it was chosen for another action; the chosen ones rest where signs are
    /// typed.
    /// </summary>
    /// <param name="isNew">Pressed since the last picture, not only held.</param>
    public static bool IsUsed(string action, bool isNew)
    {
        return (!Typing.IsOn && IsDown(KeyOf(action)))
            || (usual.TryGetValue(action, out string? key) && IsDown(key) && (key == WayOut || Typing.IsOn || UserOf(key) == null));

        bool IsDown(string key) => isNew ? Services.Input.KeyPressed(key) : Services.Input.KeyHeld(key);
    }

    /// <summary>What the player finds on the key of an action.</summary>
    public static string SignOf(string action) => Services.Input.Printed(KeyOf(action));

    /// <summary>The action that already has the key, or null.</summary>
    public static string? UserOf(string key)
    {
        foreach (string action in factory.Keys)
            if (KeyOf(action) == key) return action;
        return null;
    }

    /// <summary>Whatever had the key before gets the one that becomes free.</summary>
    public static void Bind(string action, string key)
    {
        if (UserOf(key) is { } other && other != action) Keep(other, KeyOf(action));
        Keep(action, key);
    }

    private static void Keep(string action, string key)
    {
        keys[action] = key;
        Services.Prefs.Set(Prefix + action, key);
    }

    public static void Reset()
    {
        keys.Clear();
        foreach (string action in factory.Keys)
        {
            Services.Prefs.Delete(Prefix + action);
            Services.Prefs.Delete(Printed + action);
        }
    }
}
