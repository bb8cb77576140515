using System.Globalization;

namespace Strovia.Game.fight;

/// <summary>Where a grabber holds his victim at a moment of the throw, from his own place: forward, up, turn in degrees.</summary>
/// <param name="Face">1 when the victim looks the way the grabber looks, -1 when it looks at him.</param>
/// <param name="InFront">The victim is drawn before the grabber.</param>
public readonly record struct HoldPose(float X, float Y, float RotZ, int Face, bool InFront);

/// <summary>
/// What the fight knows of a fighter's body. These are numbers from data files, never measured on a picture, so that a fight
/// without a window runs the same. A fighter is named by his id without "char", with or without skin.
/// </summary>
public static class RigData
{
    /// <summary>Size of the body; every box and every reach is multiplied with it.</summary>
    public const float BodyScale = 0.65f;

    /// <summary>Where projectiles leave, from the fighter's place: x forward, y up.</summary>
    public static Vec2 SpawnPoint => new(0.6f, 1);

    private sealed record Rig(float BarY, float Top);

    /// <summary>How far the victim has been turned over: shares of the way to the release, and the pose from there on.</summary>
    private static readonly (float Share, float Ratio)[] victimPoses = [(0, 0), (0.2f, 0.25f), (0.4f, 0.33f), (0.6f, 0.5f), (0.8f, 0.65f), (1, 0.8f)];

    private static readonly ThrowPath plainThrow = new("grab", 60, new(42, 1, 1.2f, -60));
    private static readonly Dictionary<string, Rig> rigs = new(StringComparer.Ordinal);
    private static readonly Dictionary<string, Rig>.AlternateLookup<ReadOnlySpan<char>> byName = rigs.GetAlternateLookup<ReadOnlySpan<char>>();

    static RigData()
    {
        string[] lines = ContentFiles.Lines("look/fighters.tsv");
        int build = Array.IndexOf(lines[0].Split('\t'), "build");
        foreach (string line in lines.Skip(1).Where(l => l != ""))
        {
            string[] columns = line.Split('\t');
            float height = Setting(columns[build], "h", 1), hover = Setting(columns[build], "hover", 0);
            float bar = FixedMath.Snap(BodyScale * ((2.9f + hover) * 1.1f * height + 0.25f));
            rigs[columns[0]] = new(bar, Setting(columns[build], "top", bar));
        }
    }

    /// <summary>Height of the health bar above the fighter's place.</summary>
    /// <param name="unseen">The height of somebody without looks.</param>
    public static float BarY(string id, float unseen = 2) => Find(id)?.BarY ?? unseen;

    /// <summary>How high his hat or hair reaches when he stands. The bar that is seen lies above it; the fight counts with the other number.</summary>
    public static float Top(string id) => Find(id)?.Top ?? 2;

    /// <summary>
    /// The held victim's place at the fraction <paramref name="t"/> of a grab clip: from the ground before the grabber over his
    /// chest to the point of the throw.
    /// </summary>
    public static HoldPose Hold(string id, string clip, float t)
    {
        const float grip = 0.35f, nearX = 0.9f * BodyScale, chestX = 0.7f * BodyScale, chestY = 0.9f * BodyScale;
        ThrowPath way = FindThrow(id, clip);
        float share = way.End > 0 ? Math.Clamp(t / way.End, 0, 1) : 1;
        if (share < grip)
        {
            float lift = Ease(share / grip);
            return new(nearX + (chestX - nearX) * lift, chestY * lift, 0, -1, false);
        }
        float swing = Ease((share - grip) / (1 - grip));
        return new(chestX + (way.Release.Ahead - chestX) * swing, chestY + (way.Release.Up - chestY) * swing, way.Release.Turn * swing, -1, false);
    }

    /// <summary>
    /// The pose of the victim that a grab clip asks for after the fraction <paramref name="t0"/> and up to
    /// <paramref name="t1"/>; null when it asks for none.
    /// </summary>
    public static float? KeyRatio(string id, string clip, float t0, float t1)
    {
        float end = FindThrow(id, clip).End;
        for (int i = victimPoses.Length - 1; i >= 0; i--)
        {
            float at = victimPoses[i].Share * end;
            if (at > t0 && at <= t1) return victimPoses[i].Ratio;
        }
        return null;
    }

    private static float Ease(float u) => u * u * (3 - 2 * u);

    private static Rig? Find(string? id)
    {
        if (id == null) return null;
        ReadOnlySpan<char> name = id;
        int skin = name.IndexOf('_');
        return byName.TryGetValue(skin < 0 ? name : name[..skin], out Rig? rig) ? rig : null;
    }

    private static ThrowPath FindThrow(string id, string clip)
    {
        ThrowPath[] known = MoveScripts.Of(GameObj.GetCharNo(id))?.Reading.Throws ?? [];
        foreach (ThrowPath way in known)
            if (way.Clip == clip) return way;
        return known.Length > 0 ? known[0] : plainThrow;
    }

    private static float Setting(string settings, string key, float otherwise)
    {
        foreach (string s in settings.Split(' '))
            if (s.StartsWith(key + "=", StringComparison.Ordinal)) return Number(s[(key.Length + 1)..]);
        return otherwise;
    }

    private static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}
