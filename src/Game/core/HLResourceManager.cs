namespace Strovia.Game.core;

/// <summary>Preloads the screens that every player will see, while the startup screen shows. The renderer prepares their pictures first.</summary>
public sealed class HLResourceManager : Component
{
    public static readonly Dictionary<string, Template> cachedObjects = [];

    public string[] preload = ["uiLoading", "uiGame", "uiFade", "uiWorldMap", "uiVS"];

    public override void OnCreate()
    {
        Services.Log.Line("HLResourceManager has started");
        for (int i = 0; i < preload.Length; i++)
        {
            Services.Log.Line($"HLResourceManager Preloading ({i + 1}/{preload.Length}): {preload[i]}");
            LoadAsync(preload[i]);
        }
    }

    /// <summary>Null for an unknown name.</summary>
    public static Template? LoadAsync(string name)
    {
        if (!cachedObjects.ContainsKey(name) && Templates.Load(name) is { } found) cachedObjects[name] = found;
        return cachedObjects.GetValueOrDefault(name);
    }
}
