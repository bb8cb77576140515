using System.Collections;
using System.Globalization;

namespace Strovia.Game.core;

/// <summary>Services that the whole game shares. One instance lives on a lasting object from the first scene on.</summary>
public partial class Common : Component
{
    /// <summary>The living instance.</summary>
    public static Common common = null!;
    /// <summary>Steps since the program started. They time menus, lobbies and messages, never the fight.</summary>
    public static int frameCount;

    /// <summary>Everything else in a step reads the new count.</summary>
    public override int StepOrder => 0;

    public override void OnCreate() => common = this;

    public override void OnStart()
    {
        CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        Services.Device.FrameRate = Global.qualityLevel;
    }

    public override void OnStep()
    {
        if (common == this) frameCount++;                   // a second instance must not count the same step again
    }

    /// <summary>A vector as all machines write it alike: up to 7 digits, so that -19.998 doesn't become -19.998001.</summary>
    public static string vec3Str(Vec3 v) => string.Create(CultureInfo.InvariantCulture, $"({v.x:G7},{v.y:G7},{v.z:G7})");

    /// <summary>Waits in real time, however fast the fight runs, and calls back once.</summary>
    public static IEnumerator DelayAction(float seconds, Action callback)
    {
        yield return Wait.RealSeconds(seconds);
        callback();
    }

    /// <summary>A picture of a sheet; null when the sheet has none of that name.</summary>
    public static Sprite? loadSlicedSprite(string name, string sheet) => SpriteSheets.Has(sheet, name) ? new Sprite(sheet, name) : null;
}
