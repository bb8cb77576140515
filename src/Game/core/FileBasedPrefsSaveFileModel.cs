namespace Strovia.Game.core;

/// <summary>
/// The saved record of an account: values by key, in four separate lists. The type of a value selects the list. New keys are added at the end, so
/// that a record keeps its order.
/// </summary>
public sealed class FileBasedPrefsSaveFileModel
{
    public abstract class Item<T>
    {
        public string K = "";
        public T V = default!;
    }

    public sealed class StringItem : Item<string>;
    public sealed class IntItem : Item<int>;
    public sealed class FloatItem : Item<float>;
    public sealed class BoolItem : Item<bool>;

    public List<StringItem> StringData = [];
    public List<IntItem> IntData = [];
    public List<FloatItem> FloatData = [];
    public List<BoolItem> BoolData = [];

    /// <summary>It comes from the disk, perhaps from a backup, and hasn't been exchanged with the server since.</summary>
    internal bool IsFromDisk;

    public object GetValueFromKey(string key, object defaultValue) => defaultValue switch
    {
        string => Find<StringItem, string>(StringData, key)?.V ?? defaultValue,
        int => Find<IntItem, int>(IntData, key)?.V ?? defaultValue,
        float => Find<FloatItem, float>(FloatData, key)?.V ?? defaultValue,
        bool => Find<BoolItem, bool>(BoolData, key)?.V ?? defaultValue,
        _ => defaultValue,
    };

    public void UpdateOrAddData(string key, object value)
    {
        switch (value)
        {
            case string v: Put(StringData, key, v); break;
            case int v: Put(IntData, key, v); break;
            case float v: Put(FloatData, key, v); break;
            case bool v: Put(BoolData, key, v); break;
        }
    }

    public bool HasKeyFromObject(string key, object value) => value switch
    {
        string => Find<StringItem, string>(StringData, key) != null,
        int => Find<IntItem, int>(IntData, key) != null,
        float => Find<FloatItem, float>(FloatData, key) != null,
        bool => Find<BoolItem, bool>(BoolData, key) != null,
        _ => false,
    };

    /// <summary>One key may be in several lists.</summary>
    public bool HasKey(string key) =>
        HasKeyFromObject(key, "") || HasKeyFromObject(key, 0) || HasKeyFromObject(key, 0f) || HasKeyFromObject(key, false);

    /// <summary>Only for a record that has no other copies: merging with one would bring the key back. The game sets values to empty instead.</summary>
    public void DeleteKey(string key)
    {
        DeleteString(key);
        DeleteInt(key);
        DeleteFloat(key);
        DeleteBool(key);
    }

    public void DeleteString(string key) => StringData.RemoveAll(i => i.K == key);
    public void DeleteInt(string key) => IntData.RemoveAll(i => i.K == key);
    public void DeleteFloat(string key) => FloatData.RemoveAll(i => i.K == key);
    public void DeleteBool(string key) => BoolData.RemoveAll(i => i.K == key);

    private static TItem? Find<TItem, T>(List<TItem> list, string key) where TItem : Item<T> => list.Find(i => i.K == key);

    private static void Put<TItem, T>(List<TItem> list, string key, T value) where TItem : Item<T>, new()
    {
        List<TItem> sameKeyItems = list.FindAll(i => i.K == key);
        if (sameKeyItems.Count == 0) list.Add(new TItem { K = key, V = value });
        else sameKeyItems.ForEach(i => i.V = value);
    }
}
