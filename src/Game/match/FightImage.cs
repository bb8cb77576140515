using System.Collections;
using System.Reflection;

namespace Strovia.Game.match;

/// <summary>
/// Every value that a later game frame reads, copied at one moment. It finds the fields itself, so a new field of a fight object
/// is part of it from the day it is written; what only pictures and messages read is named below. For tests and tools: it is
/// complete, not fast.
/// </summary>
public sealed class FightImage
{
    private static readonly HashSet<Type> outsideTheFight =
        [typeof(Animator), typeof(HPBar), typeof(Look), typeof(Template), typeof(Template[]), typeof(CharInfo), typeof(FrameData), typeof(HolCtrl),
            typeof(WeaponRecord)];

    private static readonly HashSet<string> neverReadBack =
        ["displayName", "badge", "camTargetFrame", "hasSnap", "inputs", "objTarget", "ctrlType", "ownerID", "sendSteerFrame"];

    private static readonly FieldInfo[] matchFields =
    [
        Static(typeof(Global), nameof(Global.gameFrame)),
        Static(typeof(Common), nameof(Common.rndID)),
        Static(typeof(Common), nameof(Common.dice)),
        Static(typeof(GameObj), nameof(GameObj.superPauseAllFrame)),
        Static(typeof(GameObj), nameof(GameObj.slamFrame)),
        Static(typeof(GameObj), nameof(GameObj.slamPos)),
        Static(typeof(GameObj), nameof(GameObj.deadList)),
        Static(typeof(GameObj), nameof(GameObj.objList)),
        Static(typeof(GameObj), nameof(GameObj.fighterList)),
        Static(typeof(Weapon), nameof(Weapon.list)),
        Static(typeof(HitBox), nameof(HitBox.list)),
        Static(typeof(HurtBox), nameof(HurtBox.list)),
        Static(typeof(uiFrameManager), nameof(uiFrameManager.state)),
        Static(typeof(uiFrameManager), nameof(uiFrameManager.stateFrame)),
        Static(typeof(uiFrameManager), nameof(uiFrameManager.winTeamID)),
        Static(typeof(uiFrameManager), nameof(uiFrameManager.pvpSpawnNo)),
        Static(typeof(uiFrameManager), nameof(uiFrameManager.blockKOFrame)),
        Static(typeof(uiFrameManager), nameof(uiFrameManager.isSuperKO)),
        Static(typeof(uiFrameManager), nameof(uiFrameManager.roundNo)),
        Static(typeof(uiFrameManager), nameof(uiFrameManager.roundKey)),
        Static(typeof(uiFrameManager), nameof(uiFrameManager.tvCount)),
    ];

    /// <summary>The one value of a fighter's record that changes during a fight.</summary>
    private static readonly FieldInfo evadePercent = typeof(CharInfo).GetField(nameof(CharInfo.evadePercent));

    private static readonly Dictionary<Type, FieldInfo[]> fieldsOf = [];

    private readonly record struct Entry(object Owner, FieldInfo Field, object Value, ulong Bits, string Path);

    private readonly List<Entry> entries = [];

    private FightImage() { }

    public static FightImage Take()
    {
        var image = new FightImage();
        foreach (FieldInfo field in matchFields) image.Add(null, field, field.DeclaringType.Name);
        foreach (GameObj obj in GameObj.objList)
            if (Exists(obj)) image.AddObject(obj);
        return image;
    }

    /// <summary>64 bits over all values. Objects count by their identity, so a fight that was built anew can be compared.</summary>
    public ulong Hash()
    {
        ulong hash = 14695981039346656037;
        foreach (Entry e in entries) hash = Mix(hash, e.Bits);
        return hash;
    }

    /// <summary>Names the values that differ, with both sides, in the order in which the fight holds them.</summary>
    public IEnumerable<string> Differences(FightImage other)
    {
        for (int i = 0; i < Math.Max(entries.Count, other.entries.Count); i++)
        {
            if (i >= entries.Count || i >= other.entries.Count || entries[i].Path != other.entries[i].Path)
            {
                yield return $"other objects from {(i < entries.Count ? entries[i] : other.entries[i]).Path} on";
                yield break;
            }
            Entry a = entries[i], b = other.entries[i];
            if (a.Bits != b.Bits) yield return $"{a.Path}: {Show(a.Value)} against {Show(b.Value)}";
        }
    }

    /// <summary>
    /// Puts all values back. False, with nothing changed, when an object has come or gone since: those can't be revived here.
    /// </summary>
    public bool Restore()
    {
        var then = (List<object>)entries.Find(static e => e.Field?.Name == nameof(GameObj.objList)).Value;
        if (then.Count != GameObj.objList.Count || !then.SequenceEqual(GameObj.objList)) return false;
        foreach (Entry e in entries) PutBack(e);
        return true;
    }

    private void AddObject(GameObj obj)
    {
        string path = obj.objectID + " " + obj.node.Name;
        AddFields(obj, path);
        AddFields(obj.node, path);
        if (obj.info != null) Add(obj.info, evadePercent, path);
        foreach (Box box in obj.hitBox.Concat<Box>(obj.hurtBox))
        {
            if (!Exists(box)) continue;
            AddFields(box, path + "/" + box.node.Name);
            AddFields(box.node, path + "/" + box.node.Name);
        }
        if (obj.Get<HolCtrl>() is { } ctrl) AddFields(ctrl, path);
    }

    private void AddFields(object owner, string path)
    {
        Type type = owner.GetType();
        if (!fieldsOf.TryGetValue(type, out FieldInfo[] fields)) fieldsOf[type] = fields = Find(type);
        foreach (FieldInfo field in fields) Add(owner, field, path);
    }

    private void Add(object owner, FieldInfo field, string path)
    {
        object value = field.GetValue(owner);
        if (value is IList list) value = list.Cast<object>().ToList();
        entries.Add(new(owner, field, value, Mix(0, value), path + "." + field.Name));
    }

    private static FieldInfo[] Find(Type type)
    {
        if (type == typeof(Node))
            return [type.GetField(nameof(Node.LocalPosition)), type.GetField(nameof(Node.LocalEuler)), type.GetField(nameof(Node.LocalScale))];
        var found = new List<FieldInfo>();
        for (Type t = type; t != typeof(Component); t = t.BaseType)
            found.AddRange(t.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly).Where(IsRead));
        return [.. found];
    }

    private static bool IsRead(FieldInfo f) =>
        !neverReadBack.Contains(f.Name) && !f.Name.StartsWith("press", StringComparison.Ordinal) && !outsideTheFight.Contains(f.FieldType)
        && f.FieldType != typeof(Node) && !typeof(Delegate).IsAssignableFrom(f.FieldType) && !typeof(IDictionary).IsAssignableFrom(f.FieldType);

    private static FieldInfo Static(Type type, string name) => type.GetField(name, BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic);

    private static void PutBack(Entry e)
    {
        if (e.Value is not List<object> items)
        {
            if (!e.Field.IsInitOnly) e.Field.SetValue(e.Owner, e.Value);
            return;
        }
        var list = (IList)e.Field.GetValue(e.Owner);
        if (!list.IsFixedSize)
        {
            list.Clear();
            foreach (object item in items) list.Add(item);
        }
        else for (int i = 0; i < items.Count; i++) list[i] = items[i];
    }

    private static ulong Mix(ulong hash, object value) => value switch
    {
        null => Mix(hash, 1ul),
        bool b => Mix(hash, b ? 3ul : 2ul),
        int i => Mix(hash, (ulong)(uint)i),
        float f => Mix(hash, BitConverter.SingleToUInt32Bits(f == 0 ? 0 : f)),          // the two zeros are one
        Vec3 v => Mix(Mix(Mix(hash, (object)v.x), (object)v.y), (object)v.z),
        Dice d => Mix(hash, d.State),
        string s => s.Aggregate(Mix(hash, (ulong)s.Length), static (h, c) => Mix(h, c)),
        GameObj o => Exists(o) ? Mix(hash, (object)o.objectID) : Mix(hash, 1ul),
        List<object> l => l.Aggregate(Mix(hash, (ulong)l.Count), Mix),
        IConvertible c => Mix(hash, c.ToUInt64(null)),
        _ => Mix(hash, (object)value.GetType().Name),
    };

    private static ulong Mix(ulong hash, ulong bits)
    {
        hash = (hash ^ bits) * 0x9E3779B97F4A7C15;
        return hash ^ (hash >> 29);
    }

    private static string Show(object value) => value switch
    {
        null => "none",
        GameObj o => Exists(o) ? o.objectID : "gone",
        List<object> l => "[" + string.Join(", ", l.Select(Show)) + "]",
        IFormattable f => f.ToString(null, System.Globalization.CultureInfo.InvariantCulture),
        _ => value.ToString(),
    };
}
