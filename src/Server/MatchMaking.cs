using System.Text.Json.Nodes;

namespace Strovia.Server;

/// <summary>
/// Brings those together who look for an opponent. Each tells whose room he has reached, and the first who reach each other play. Flagged
/// players only meet their like.
/// </summary>
public sealed class MatchMaking : ITopic
{
    private readonly List<Member> searching = [];

    public bool Has(string name) => name == "matchmaking:lobby";

    public void Join(Member member, JsonObject content) => member.Send("after_join", []);

    public JsonObject? Receive(Member member, string message, JsonObject content)
    {
        switch (message)
        {
            case "start_search" when !searching.Contains(member):
                searching.RemoveAll(m => m.Player.Uid == member.Player.Uid);        // he plays on one device
                searching.Add(member);
                break;
            case "leave_search": Leave(member); break;
            case "addRoom" when content["ownerID"] is JsonValue value && value.TryGetValue(out long owner): Pair(member, owner); break;
        }
        return null;
    }

    public void Leave(Member member) => searching.Remove(member);

    private void Pair(Member member, long owner)
    {
        Member? other = searching.Find(m => m.Player.Uid == owner && m.Player.Flagged == member.Player.Flagged);
        if (other == null || other == member || !searching.Contains(member)) return;
        var match = new JsonObject { ["room"] = $"{owner}_{Guid.NewGuid()}" };
        foreach (Member player in (Member[])[member, other])
        {
            searching.Remove(player);
            player.Send("match_found", match);
        }
    }
}
