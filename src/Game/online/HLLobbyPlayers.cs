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
    private const double TellSeconds = .25;

    /// <summary>The topic that is joined, or none.</summary>
    private Channel? lobbyChannel;
    /// <summary>Who was there when the server last told.</summary>
    private JsonObject? _data;

    public override void OnStart() => InitializePhoenixChannel();

    public override void OnDisable()
    {
        lobbyChannel?.Leave();
        lobbyChannel = null;
    }

    public void InitializePhoenixChannel()
    {
        if (lobbyChannel != null || HLAuth.socket == null) return;
        string topic = "lobby:" + (Global.isCoop ? "COOP" : "PVP") + uiLobbyFusion.CUSTOM_LOBBY_NAME;
        Services.Log.Line("InitializePhoenixChannel " + topic);
        lobbyChannel = HLAuth.socket.Channel(topic);
        lobbyChannel.On("presence_state", state =>
        {
            if (state is not JsonObject present) return;
            _data = present;
            Global.myELO = ServerReply.Number(Present.FirstOrDefault(static p => p.Uid == HLAuth.uid()).Meta.In("elo")) ?? Global.myELO;
            if (Exists(this)) UpdatePlayerList();
        });
        lobbyChannel.Join()
            .On("ok", _ => { if (Exists(this)) StartRoutine(updatePlayerInfo()); })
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

    private IEnumerable<(string Uid, JsonObject Meta)> Openers => Present.Where(static p => p.Uid != HLAuth.uid() && $"{p.Meta["opens"]}" == "true");

    private static string NameOf(JsonObject meta) =>
        uiLobbyFusion.Shown(meta["name"]?.ToString() is { Length: > 0 } name ? name : Kit.Say("No Name"), LongestName);

    /// <summary>Somebody else who is choosing what to play in a room of his own.</summary>
    public string? Opener => Openers.Select(static p => NameOf(p.Meta)).FirstOrDefault();

    /// <summary>Of two who open a room at the same moment, one lets the other go first.</summary>
    public bool LetsOthersGoFirst => Openers.Any(static p => string.CompareOrdinal(p.Uid, HLAuth.uid()) < 0);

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
        (int Ping, int Rating, bool OpensRoom) told = (-1, Global.myELO, false);
        while (true)
        {
            var now = (Ping: uiLobbyFusion._lobbyPing, Rating: Global.myELO, Get<uiLobbyFusion>().OpensRoom);
            bool isNews = Math.Abs(now.Ping - told.Ping) > SmallestChange || (now.Rating, now.OpensRoom) != (told.Rating, told.OpensRoom);
            if (now.Ping > 0 && isNews)                     // the server looks the rating up itself
            {
                lobbyChannel?.Push("update", new() { ["ping"] = now.Ping, ["region"] = uiLobbyFusion._region, ["opens"] = now.OpensRoom });
                told = now;
            }
            yield return Wait.RealSeconds(TellSeconds);
        }
    }
}
