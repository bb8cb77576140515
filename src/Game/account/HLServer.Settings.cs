using System.Collections;
using System.Text.Json.Nodes;

namespace Strovia.Game.account;

/// <summary>Settings that the server gives to all players.</summary>
public sealed partial class HLServer
{
    private const double FirstPause = 1, LongestPause = 60;

    /// <summary>The last good answer; null before it.</summary>
    public static JsonObject? remoteSettingsData;
    private static bool hasToldOffline;

    /// <summary>Another server has other settings.</summary>
    internal static void Forget()
    {
        remoteSettingsData = null;
        hasToldOffline = false;
        ExperimentManager.ClearEventQueue();
    }

    /// <summary>Asks until there is an answer, ever more seldom.</summary>
    public static IEnumerator getRemoteSettings()
    {
        for (double pause = FirstPause; ; pause = Math.Min(pause * 2, LongestPause))
        {
            HttpAnswer answer = Services.Http.Send(ConfigureRequest(HttpCall.Get(Address("remotesettings")).With("game_id", HLAuth.GAMEID),
                RequestProfile.NonCritical, false, 2));
            yield return answer;
            var reply = new ServerReply(answer);
            if (reply.IsOk) remoteSettingsData = reply.Content;
            if (reply.HasArrived) yield break;
            if (!hasToldOffline) HLStartCoroutine(TellOffline());
            yield return Wait.RealSeconds(pause);
        }
    }

    /// <summary>Once, and only when there is somebody to read it.</summary>
    private static IEnumerator TellOffline()
    {
        hasToldOffline = true;
        yield return Wait.For(static () => Exists(uiTitle.instance) && !Exists(uiFade.instance));
        if (remoteSettingsData == null) uiPopup.ShowPopupMini(Kit.Say("playingOffline"));
    }

    /// <summary>A setting for this platform goes before the general one.</summary>
    public static string getRemoteSetting(string key, string defaultValue)
    {
        JsonNode? data = remoteSettingsData?["data"];
        return data is JsonObject ? (data[key + "_ANDROID_GLOBAL"] ?? data[key])?.ToString() ?? defaultValue : defaultValue;
    }
}
