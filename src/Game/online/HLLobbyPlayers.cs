using System.Collections;
using System.Text;
using System.Text.Json.Nodes;

namespace Strovia.Game.online;

/// <summary>Tells the server that the player is in the lobby, and shows who else is.</summary>
public sealed class HLLobbyPlayers : Component
{
    /// <summary>More lines would be too small to read.</summary>
    private const int MostLines = 14;
    private const int SmallestChange = 10, LongestName = 24;
    private const double TellSeconds = .25, RemindSeconds = 15;

    /// <summary>The line on which the lobby was joined. Whoever has signed in anew has another.</summary>
    private ChannelSocket? line;
    /// <summary>The topic that is joined, or none.</summary>
    private Channel? lobbyChannel;
    /// <summary>What the others know of the player; null until he is in.</summary>
    private (int Ping, int Rating, bool OpensRoom)? told;
    /// <summary>Who was there when the server last told.</summary>
    private JsonObject? _data;
    private double remindsAt;

    public override void OnStart() => StartRoutine(updatePlayerInfo());

    public override void OnFrame() => InitializePhoenixChannel();

    public override void OnDisable()
    {
        lobbyChannel?.Leave();
        (line, lobbyChannel) = (null, null);
    }

    public void InitializePhoenixChannel()
    {
        if (HLAuth.socket == line) return;
        (line, lobbyChannel, told) = (HLAuth.socket, null, null);
        if (line == null) return;
        string topic = "lobby:" + (Global.isCoop ? "COOP" : "PVP") + uiLobbyFusion.CUSTOM_LOBBY_NAME;
        Services.Log.Line("InitializePhoenixChannel " + topic);
        lobbyChannel = line.Channel(topic);
        lobbyChannel.On("presence_state", state =>
        {
            if (state is not JsonObject present) return;
            _data = present;
            Global.myELO = ServerReply.Number(Present.FirstOrDefault(static p => p.Uid == HLAuth.uid()).Meta.In("elo")) ?? Global.myELO;
            if (Exists(this)) UpdatePlayerList();
        });
        lobbyChannel.Join()
            .On("ok", _ => told = (-SmallestChange, Global.myELO, false))
            .On("error", reply => Services.Log.Error("Unable to join lobby channel: " + reply?.ToJsonString()));
    }

    private IEnumerable<(string Uid, JsonObject Meta)> Present
    {
        get
        {
            foreach ((string uid, JsonNode? member) in _data ?? [])
                if (member.In("metas") is JsonArray and [JsonObject meta, ..]) yield return (uid, meta);
        }
    }

    private IEnumerable<(string Uid, JsonObject Meta)> Others => Present.Where(static p => p.Uid != HLAuth.uid());
    private IEnumerable<(string Uid, JsonObject Meta)> Openers => Others.Where(static p => IsOpening(p.Meta));
    private static bool IsOpening(JsonObject meta) => $"{meta["opens"]}" == "true";

    private static string NameOf(JsonObject meta) =>
        uiLobbyFusion.Shown(meta["name"]?.ToString() is { Length: > 0 } name ? name : Kit.Say("No Name"), LongestName);

    /// <summary>Somebody else who is choosing what to play in a room of his own.</summary>
    public string? Opener => Openers.Select(static p => NameOf(p.Meta)).FirstOrDefault();

    /// <summary>Of two who open a room at the same moment, one lets the other go first.</summary>
    public bool LetsOthersGoFirst => Openers.Any(static p => string.CompareOrdinal(p.Uid, HLAuth.uid()) < 0);

    /// <summary>Whoever chooses what to play in his room doesn't see the lobby, where a friend may wait for him.</summary>
    private void TellWhoWaits()
    {
        if (Get<Canvas>().Enabled) remindsAt = 0;
        else if (uiLobbyFusion.IsAmongFriends && RealSeconds > remindsAt && Others.FirstOrDefault(static p => !IsOpening(p.Meta)).Meta is { } friend)
        {
            remindsAt = RealSeconds + RemindSeconds;
            uiPopup.ShowPopupMini(Kit.Say("uiLobbyFusion/waits", NameOf(friend)));
        }
    }

    public void UpdatePlayerList()
    {
        var lines = new StringBuilder();
        JsonObject[] present = [.. Present.Select(static p => p.Meta)];
        foreach (JsonObject meta in present.Take(MostLines))
        {
            lines.Append(NameOf(meta)).Append(' ').Append(Kit.Say("(Elo: {0})", meta["elo"]?.ToString() ?? "----"));
            if (meta["ping"]?.ToString() is { Length: > 0 } ping) lines.Append(' ').Append(Kit.Say("(Ping: {0})", ping));
            if (meta["region"]?.ToString() is { Length: > 0 } region && region != uiLobbyFusion._region) lines.Append(" [").Append(region).Append(']');
            lines.Append('\n');
        }
        if (present.Length > MostLines) lines.Append('+').Append(present.Length - MostLines);
        node.Part<Text>("iPhoneXScaling/lobbyPlayers").Value = lines.ToString();
        Get<uiLobbyFusion>().ShowRegions();
        Get<uiLobbyFusion>().ShowEmpty();
    }

    /// <summary>Players in a region, with those whom the server counts in its rooms.</summary>
    public int GetPlayerCount(string region) => Present.Count(p => p.Meta["region"]?.ToString() == region)
        + (ServerReply.Number(_data.In("regionRoomCount").In(region)) ?? 0);

    private IEnumerator updatePlayerInfo()
    {
        while (true)
        {
            var now = (Ping: uiLobbyFusion._lobbyPing, Rating: Global.myELO, Get<uiLobbyFusion>().OpensRoom);
            if (now.Ping > 0 && told is var (ping, rating, opensRoom)          // the server looks the rating up itself
                && (Math.Abs(now.Ping - ping) > SmallestChange || (now.Rating, now.OpensRoom) != (rating, opensRoom)))
            {
                lobbyChannel?.Push("update", new() { ["ping"] = now.Ping, ["region"] = uiLobbyFusion._region, ["opens"] = now.OpensRoom });
                told = now;
            }
            TellWhoWaits();
            yield return Wait.RealSeconds(TellSeconds);
        }
    }
}
