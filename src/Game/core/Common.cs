using System.Collections;
using System.Globalization;

namespace Strovia.Game.core;

/// <summary>Helpers for the whole game. One instance lives on an object that outlasts all scenes.</summary>
public partial class Common : Component
{
    public static Common common = null!;
    /// <summary>Steps since the program started. They time menus, lobbies and messages, never the fight.</summary>
    public static int frameCount;

    /// <summary>First, so that everything else in a step reads the new count.</summary>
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

    /// <summary>A vector as text that is the same on all machines: up to 7 digits, so that -19.998 doesn't become -19.998001.</summary>
    public static string vec3Str(Vec3 v) => string.Create(CultureInfo.InvariantCulture, $"({v.x:G7},{v.y:G7},{v.z:G7})");

    /// <summary>Waits in real time, whatever the time scale of the fight, and then calls back.</summary>
    public static IEnumerator DelayAction(float seconds, Action callback)
    {
        yield return Wait.RealSeconds(seconds);
        callback();
    }

    /// <summary>A sprite of a sprite sheet; null when the sheet has none of that name.</summary>
    public static Sprite? loadSlicedSprite(string name, string sheet) => SpriteSheets.HasSprite(sheet, name) ? new Sprite(sheet, name) : null;
}
