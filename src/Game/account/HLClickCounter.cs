namespace Strovia.Game.account;

/// <summary>Counts how often its button is pressed. The counts go to the server with the next record.</summary>
public sealed class HLClickCounter : Component
{
    public static ref Dictionary<string, long>? data => ref Global.Device.clickCounts;

    /// <summary>Names of the screen and the button.</summary>
    public string eventName = "";

    private static string PrefsKey => HLAuth.GAMEID + "HLClickCounter:data";

    public override void OnStart()
    {
        eventName = $"{node.Root.Name}_{node.Name}";
        node.Get<Button>()?.OnClick(Click);
    }

    public void Click()
    {
        Count(eventName);
        Global.SavePlayerPrefs();
    }

    internal static void Count(string name)
    {
        data ??= ReadData();
        data[name] = data.GetValueOrDefault(name) + 1;
        Services.Prefs.Set(PrefsKey, ToJson());
    }

    private static Dictionary<string, long> ReadData()
    {
        try
        {
            return SaveJson.Deserialize<Dictionary<string, long>>(Services.Prefs.GetText(PrefsKey, "{}")) ?? [];
        }
        catch (System.Text.Json.JsonException e)
        {
            Services.Log.Error("The click counts can't be read and begin anew: " + e.Message);
            return [];
        }
    }

    public static string ToJson() => SaveJson.Serialize(data ?? []);

    /// <summary>The counts are on their way to the server. They are removed from the disk, too, so that a restart doesn't send them again.</summary>
    public static void Clear()
    {
        data = [];
        Services.Prefs.Delete(PrefsKey);
    }
}
