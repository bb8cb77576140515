namespace Strovia.Game.fight;

/// <summary>Where a grabber holds his victim at a moment of the throw, from his own place: forward, up, turn in degrees.</summary>
/// <param name="Face">1 when the victim looks the way the grabber looks, -1 when it looks at him.</param>
/// <param name="InFront">The victim is drawn before the grabber's body.</param>
public readonly record struct HoldPose(float X, float Y, float RotZ, int Face, bool InFront);

/// <summary>
/// What the fight knows of a fighter's body. These are numbers from data files, never measured on a picture, so that a fight
/// without a window runs the same. A fighter is named by his id without "char", with or without skin.
/// </summary>
public static class RigData
{
    /// <summary>Size of the body; every box and every reach is multiplied with it.</summary>
    public static float Scale(string id) => 0.65f;

    /// <summary>Where projectiles leave, from the fighter's place: x forward, y up.</summary>
    public static Vec2 SpawnPoint(string id) => new(0.6f, 1);

    /// <summary>Height of the health bar above the fighter's place.</summary>
    public static float BarY(string id) => 2;

    /// <summary>The held victim's place at the fraction <paramref name="t"/> of a grab clip.</summary>
    public static HoldPose Hold(string id, string clip, float t) => throw new NotImplementedException();

    /// <summary>The pose of the victim that a grab clip asks for between two fractions, null when it asks for none.</summary>
    public static float? KeyRatio(string id, string clip, float t0, float t1) => throw new NotImplementedException();
}
