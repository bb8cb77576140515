namespace Strovia.Engine;

/// <summary>
/// Key bindings. The player may change them; the others keep their defaults. Keys are named by their place on an American keyboard, whatever is
/// printed on them.
/// </summary>
public static class KeyMap
{
    /// <summary>Prefixes of the settings. Earlier versions saved what is printed on the key, under the second one.</summary>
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

    /// <summary>Fixed keys for menus, which work on every keyboard beside the chosen ones.</summary>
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

    /// <summary>Goes back from every screen. It can't be bound to anything but the pause.</summary>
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
    /// Whether a key for the action is down. A fixed key doesn't count once the player has bound it to another action, nor do bound keys while
    /// text is typed.
    /// </summary>
    /// <param name="isNew">Pressed since the last frame, not only held.</param>
    public static bool IsUsed(string action, bool isNew)
    {
        return (!Typing.IsOn && IsDown(KeyOf(action)))
            || (usual.TryGetValue(action, out string? key) && IsDown(key) && (key == WayOut || Typing.IsOn || UserOf(key) == null));

        bool IsDown(string key) => isNew ? Services.Input.KeyPressed(key) : Services.Input.KeyHeld(key);
    }

    /// <summary>What is printed on the key of an action.</summary>
    public static string SignOf(string action) => Services.Input.Printed(KeyOf(action));

    /// <summary>The action that already has the key, or null.</summary>
    public static string? UserOf(string key)
    {
        foreach (string action in factory.Keys)
            if (KeyOf(action) == key) return action;
        return null;
    }

    /// <summary>An action that had the key before gets the old one of this action in exchange.</summary>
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
