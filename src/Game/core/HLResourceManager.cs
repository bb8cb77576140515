namespace Strovia.Game.core;

/// <summary>Keeps the templates that every player soon needs ready from the start.</summary>
public class HLResourceManager : Component
{
    public static readonly Dictionary<string, Template> cachedObjects = new(StringComparer.Ordinal);

    public string[] preload = ["uiLoading", "uiGame", "uiFade", "uiWorldMap", "uiVS"];

    public override void OnCreate()
    {
        Services.Log.Line("HLResourceManager started");
        _ = Preload([.. preload]);
    }

    /// <summary>The template, or null when there is none of that name.</summary>
    public static Task<Template> LoadAsync(string name)
    {
        if (!cachedObjects.TryGetValue(name, out Template template) && (template = Templates.Load(name)) != null) cachedObjects[name] = template;
        return Task.FromResult(template);
    }

    private static async Task Preload(string[] names)
    {
        try
        {
            for (int i = 0; i < names.Length; i++)
            {
                Services.Log.Line($"HLResourceManager Preloading ({i + 1}/{names.Length}): {names[i]}");
                await LoadAsync(names[i]);
            }
        }
        catch (Exception e)
        {
            Services.Log.Error($"HLResourceManager {e}");
        }
    }
}
