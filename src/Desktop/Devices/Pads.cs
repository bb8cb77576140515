using Strovia.Engine;
using static Strovia.Desktop.Devices.Pad;

namespace Strovia.Desktop.Devices;

/// <summary>
/// Up to four gamepads. Each keeps its slot while it is plugged in; a new one takes the first free slot. All belong to the first player until a
/// second one joins.
/// </summary>
internal sealed class Pads
{
    public const int Most = 4;
    private const int Keyboard = -1;

    private static readonly Dictionary<string, Part> parts = new(StringComparer.Ordinal)
    {
        ["UP"] = Part.Up | Part.TiltUp, ["DOWN"] = Part.Down | Part.TiltDown, ["LEFT"] = Part.Left | Part.TiltLeft,
        ["RIGHT"] = Part.Right | Part.TiltRight,
        ["A"] = Part.A, ["B"] = Part.B, ["X"] = Part.X, ["Y"] = Part.Y, ["SELECT"] = Part.A, ["BACK"] = Part.B,
        ["L"] = Part.L, ["R"] = Part.R, ["R2"] = Part.PullRight, ["S"] = Part.R | Part.PullLeft, ["PAUSE"] = Part.Start,
    };
    private static readonly Part anything = parts.Values.Aggregate((all, part) => all | part);

    private sealed record Place(int Number, nint Handle, Pad Pad);

    private readonly Place?[] places = new Place?[Most];
    /// <summary>By player.</summary>
    private readonly Part[] held = new Part[Most], pressed = new Part[Most];
    private readonly bool[] has = new bool[Most], isNew = new bool[Most];
    private bool isShared;
    /// <summary>The slot of the gamepad that was pressed last, or the keyboard; null before the first press. Mouse clicks don't count.</summary>
    private int? lastPressed;
    /// <summary>While two players share this computer: the device of the first one.</summary>
    private int? firstPlayers;

    /// <summary>One more than the highest player with a gamepad.</summary>
    public int Count { get; private set; }

    /// <summary>A gamepad was unplugged since the last poll.</summary>
    public bool WasPulledOut { get; private set; }

    /// <param name="isOurs">False while the player is in another window.</param>
    /// <param name="hasKeys">A key of the keyboard was pressed for playing.</param>
    /// <param name="isOneByOne">Takes only the first of several presses; the others wait.</param>
    public void Poll(bool isOurs, bool hasKeys, bool isOneByOne)
    {
        if (hasKeys) lastPressed = Keyboard;
        foreach (Array all in (Array[])[held, pressed, has, isNew]) Array.Clear(all);
        Sort();
        foreach (PadNews news in Sdl.TakePadNews(isOneByOne)) Array.Find(places, place => place?.Number == news.Pad)?.Pad.Hear(news);
        for (int i = 0; i < Most; i++)
        {
            if (places[i]?.Pad is not { } pad) continue;
            pad.Look(isOurs);
            int player = PlayerOf(i);
            held[player] |= pad.Held;
            pressed[player] |= pad.Pressed;
            has[player] = true;
            if ((pad.Pressed & anything & ~Part.AnyTilt) != 0) lastPressed = i;      // a stick may tremble untouched
        }
        if (isShared) firstPlayers ??= lastPressed;
        Count = Array.LastIndexOf(has, true) + 1;
    }

    private void Sort()
    {
        (int Number, int Index)[] plugged = [.. Sdl.PluggedPads()];
        WasPulledOut = false;
        for (int i = 0; i < Most; i++)
        {
            if (places[i] is not { } gone || Array.Exists(plugged, p => p.Number == gone.Number)) continue;
            Services.Log.Line($"The gamepad of player {PlayerOf(i) + 1} is gone.");
            Sdl.ClosePad(gone.Handle);
            places[i] = null;
            WasPulledOut = true;
        }
        foreach (var (number, index) in plugged)
        {
            if (Array.Exists(places, p => p?.Number == number) || Array.IndexOf(places, null) is not (>= 0 and var free)) continue;
            if (Sdl.OpenPad(index) is not (not 0 and var handle)) continue;
            places[free] = new(number, handle, new());
            isNew[PlayerOf(free)] = true;
            Services.Log.Line($"Player {PlayerOf(free) + 1} has a gamepad.");
        }
    }

    /// <summary>
    /// With two players at this computer, the first one keeps the device used until now, and all other gamepads belong to the second.
    /// </summary>
    public void Share(bool isOn) => (isShared, firstPlayers) = (isOn, lastPressed);

    private int PlayerOf(int place) => isShared && firstPlayers is { } first && place != first ? 1 : 0;

    public bool Has(int player) => has[player];
    public bool Held(int player, string action) => parts.TryGetValue(action, out Part any) && (held[player] & any) != 0;
    public bool Pressed(int player, string action) => parts.TryGetValue(action, out Part any) && (pressed[player] & any) != 0;
    public bool AnyPressed(int player) => (pressed[player] & anything) != 0;

    /// <summary>The player uses the gamepad: it was just plugged in, or something on it was pressed.</summary>
    public bool IsUsed(int player) => AnyPressed(player) || isNew[player];
}
