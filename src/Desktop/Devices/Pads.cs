using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Input;
using Strovia.Engine;

namespace Strovia.Desktop.Devices;

/// <summary>Up to four gamepads. Each keeps its player while it is plugged in; a new one takes the first free place.</summary>
internal sealed class Pads
{
    public const int Most = 4;
    private const int Ports = 16;
    private const float Tilted = .5f;

    private static readonly GamePadState absent = new();

    private static readonly Dictionary<string, Buttons[]> buttons = new(StringComparer.Ordinal)
    {
        ["UP"] = [Buttons.DPadUp], ["DOWN"] = [Buttons.DPadDown], ["LEFT"] = [Buttons.DPadLeft], ["RIGHT"] = [Buttons.DPadRight],
        ["A"] = [Buttons.A], ["B"] = [Buttons.B], ["X"] = [Buttons.X], ["Y"] = [Buttons.Y], ["SELECT"] = [Buttons.A], ["BACK"] = [Buttons.B],
        ["L"] = [Buttons.LeftShoulder], ["R"] = [Buttons.RightShoulder], ["R2"] = [Buttons.RightTrigger],
        ["S"] = [Buttons.RightShoulder, Buttons.LeftTrigger], ["PAUSE"] = [Buttons.Start],
    };

    /// <summary>The buttons in the order in which the window library numbers them.</summary>
    private static readonly Buttons[] numbered =
    [
        Buttons.A, Buttons.B, Buttons.X, Buttons.Y, Buttons.Back, Buttons.BigButton, Buttons.Start, Buttons.LeftStick, Buttons.RightStick,
        Buttons.LeftShoulder, Buttons.RightShoulder, Buttons.DPadUp, Buttons.DPadDown, Buttons.DPadLeft, Buttons.DPadRight,
    ];

    private readonly int[] ports = [-1, -1, -1, -1];
    /// <summary>What went down since the last look, even if it is up again.</summary>
    private readonly Buttons[] tapped = new Buttons[Most];
    private readonly GamePadState[] now = [absent, absent, absent, absent], before = [absent, absent, absent, absent];

    /// <summary>One more than the highest player with a gamepad.</summary>
    public int Count { get; private set; }

    /// <summary>A gamepad that was there at the last look is gone.</summary>
    public bool WasPulledOut { get; private set; }

    public void Poll()
    {
        WasPulledOut = false;
        for (int p = 0; p < Most; p++)
        {
            before[p] = now[p];
            if (ports[p] < 0) continue;
            now[p] = GamePad.GetState(ports[p], GamePadDeadZone.Circular);
            if (now[p].IsConnected) continue;
            Services.Log.Line($"The gamepad of player {p + 1} is gone.");
            ports[p] = -1;
            now[p] = absent;
            WasPulledOut = true;
        }
        for (int port = 0; port < Ports; port++)
            if (Array.IndexOf(ports, port) < 0 && Array.IndexOf(ports, -1) is >= 0 and var free && GamePad.GetState(port) is { IsConnected: true } state)
            {
                ports[free] = port;
                now[free] = state;
                Services.Log.Line($"Player {free + 1} has a gamepad.");
            }
        Count = Array.FindLastIndex(ports, port => port >= 0) + 1;
        NoteTaps(Sdl.TakePadTaps());
    }

    /// <summary>Nobody says on which gamepad, so it counts when only one has changed.</summary>
    private void NoteTaps(int taps)
    {
        Array.Clear(tapped);
        if (taps == 0) return;
        int[] changed = [.. Enumerable.Range(0, Most).Where(p => before[p].IsConnected && now[p].PacketNumber != before[p].PacketNumber)];
        if (changed is not [var player]) return;
        for (int i = 0; i < numbered.Length; i++)
            if ((taps & 1 << i) != 0) tapped[player] |= numbered[i];
    }

    public bool Held(int player, string action) => IsDown(now[player], action, tapped[player]);
    /// <summary>What is down already when the gamepad comes isn't a new press.</summary>
    public bool Pressed(int player, string action) =>
        before[player].IsConnected && Held(player, action) && !IsDown(before[player], action);

    public bool Has(int player) => ports[player] >= 0;

    /// <summary>It came, or something on it changed: its player uses it now.</summary>
    public bool IsUsed(int player) => Has(player)
        && (!before[player].IsConnected || tapped[player] != 0
            || (now[player].PacketNumber != before[player].PacketNumber && now[player] != before[player]));

    public bool AnyPressed(int player)
    {
        foreach (string action in buttons.Keys)
            if (Pressed(player, action)) return true;
        return false;
    }

    public Vec2 Stick(int player)
    {
        Vector2 stick = now[player].ThumbSticks.Left;
        return new(stick.X, stick.Y);
    }

    private static bool IsDown(in GamePadState state, string action, Buttons tapped = 0)
    {
        if (!state.IsConnected || !buttons.TryGetValue(action, out Buttons[]? any)) return false;
        foreach (Buttons button in any)
            if (state.IsButtonDown(button) || (tapped & button) != 0) return true;
        Vector2 stick = state.ThumbSticks.Left;
        return action switch { "UP" => stick.Y > Tilted, "DOWN" => stick.Y < -Tilted, "LEFT" => stick.X < -Tilted, "RIGHT" => stick.X > Tilted, _ => false };
    }
}
