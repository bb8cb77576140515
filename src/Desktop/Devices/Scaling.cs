using System.Runtime.InteropServices;

namespace Strovia.Desktop.Devices;

/// <summary>
/// Windows stretches the picture of a program that doesn't know about scaling, and it is blurred. It wants to hear of it before the
/// program's first window, also before the hidden ones that SDL has.
/// </summary>
internal static partial class Scaling
{
    private const nint OfEachScreen = -4;

    [LibraryImport("user32")]
    private static partial int SetProcessDpiAwarenessContext(nint context);

    public static void Know()
    {
        if (OperatingSystem.IsWindowsVersionAtLeast(10, 0, 15063)) _ = SetProcessDpiAwarenessContext(OfEachScreen);
    }
}
