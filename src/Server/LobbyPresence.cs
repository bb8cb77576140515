using System.Text.Json.Nodes;
using Strovia.Game.core;

namespace Strovia.Server;

/// <summary>Who is in a lobby, where, and on how good a line. Everybody there hears of a change at once, and of further ones with the next second.</summary>
/// <param name="playing">People in the rooms of this server, who have left the lobby.</param>
public sealed class LobbyPresence(Func<long, Account?> find, Func<int> playing) : ITopic
{
    private const int LongestTopic = 20, LongestRegion = 8, SlowestPing = 9999;

    private readonly Dictionary<Member, JsonObject> present = [];
    private readonly HashSet<string> told = [], changed = [];

    public bool Has(string name) => name.Length <= LongestTopic
        && (name.StartsWith("lobby:PVP", StringComparison.Ordinal) || name.StartsWith("lobby:COOP", StringComparison.Ordinal));

    public void Join(Member member, JsonObject content)
    {
        present[member] = [];
        Describe(member);
        Tell(member.Name);
    }

    /// <summary>He may have fought since his line was opened, and the other may have reported it late.</summary>
    private void Describe(Member member)
    {
        Account player = find(member.Player.Uid) ?? member.Player;
        (present[member]["name"], present[member]["elo"]) = (player.Name, player.Elo);
    }

    public JsonObject? Receive(Member member, string message, JsonObject content)
    {
        if (message != "update" || content["ping"] is not JsonValue ping || !ping.TryGetValue(out int milliseconds)) return null;
        string region = content["region"]?.ToString() ?? "";
        Describe(member);
        present[member]["ping"] = Math.Clamp(milliseconds, 0, SlowestPing);
        present[member]["region"] = region[..Math.Min(region.Length, LongestRegion)];
        Tell(member.Name);
        return null;
    }

    public void Leave(Member member)
    {
        present.Remove(member);
        Tell(member.Name);
    }

    public void Tick()
    {
        told.Clear();
        string[] late = [.. changed];
        changed.Clear();
        foreach (string topic in late) Tell(topic);
    }

    private void Tell(string topic)
    {
        if (!told.Add(topic))
        {
            changed.Add(topic);
            return;
        }
        Member[] there = [.. present.Keys.Where(m => m.Name == topic)];
        var state = new JsonObject { ["regionRoomCount"] = new JsonObject { [DeviceSettings.HomeRegion] = playing() } };
        foreach (Member m in there) state[$"{m.Player.Uid}"] = new JsonObject { ["metas"] = new JsonArray(present[m].DeepClone()) };
        string list = state.ToJsonString();
        foreach (Member m in there) m.SendNewest("presence_state", list);
    }
}
