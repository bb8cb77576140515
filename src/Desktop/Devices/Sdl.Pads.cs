using System.Runtime.InteropServices;

namespace Strovia.Desktop.Devices;

/// <summary>Gamepads as the window library knows them: each has a number of its own from when it is plugged in.</summary>
internal static partial class Sdl
{
    [LibraryImport(Library)]
    private static partial int SDL_InitSubSystem(uint parts);

    /// <summary>A window has done so already; tests have none.</summary>
    public static void BeginPads()
    {
        const uint gamepads = 0x2000;
        _ = SDL_InitSubSystem(gamepads);
    }

    [LibraryImport(Library)]
    private static partial int SDL_NumJoysticks();

    [LibraryImport(Library)]
    private static partial int SDL_IsGameController(int index);

    [LibraryImport(Library)]
    private static partial int SDL_JoystickGetDeviceInstanceID(int index);

    /// <summary>From now on it tells what happens on it. 0 when it is gone already.</summary>
    [LibraryImport(Library, EntryPoint = "SDL_GameControllerOpen")]
    public static partial nint OpenPad(int index);

    [LibraryImport(Library, EntryPoint = "SDL_GameControllerClose")]
    public static partial void ClosePad(nint pad);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int SDL_SetHint(string name, string value);

    /// <summary>Buttons are known by their place, whatever letter a maker prints there. Before the window opens.</summary>
    public static void NamePadButtonsByPlace() => _ = SDL_SetHint("SDL_GAMECONTROLLER_USE_BUTTON_LABELS", "0");

    /// <summary>The numbers of those that are plugged in, in the order in which the system lists them.</summary>
    public static IEnumerable<(int Pad, int Index)> PluggedPads()
    {
        for (int index = 0; index < SDL_NumJoysticks(); index++)
            if (SDL_IsGameController(index) != 0) yield return (SDL_JoystickGetDeviceInstanceID(index), index);
    }
}
