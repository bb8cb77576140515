using System.Collections;
using System.Text.Json.Nodes;

namespace Strovia.Game.online;

/// <summary>
/// Looks after the connection of an online match: makes it, tells the match who comes and goes, keeps what the room tells about itself
/// up to date, and leaves the room when the game stays minimised.
/// </summary>
public sealed partial class FusionMenu : Component
{
    public static FusionMenu Instance;

    public static FusionMenu getInstance() => Instance;

    public override void OnCreate() => Instance = this;

    /// <summary>Replaces the connection by a fresh one; a waiting routine yields it.</summary>
    public IEnumerator InitNetwork() => throw new NotImplementedException();

    /// <summary>Tells everybody how the match stands: at once before it has begun, else with the next step.</summary>
    public static void SendGameStatus() => throw new NotImplementedException();

    public static bool inRoom(int pid) => HLFusionNetwork.runner?.ActivePlayers.Contains(pid) == true;

    public void setPlayerCount(int playerCount) => UpdateRoomProperties(new() { ["count"] = playerCount });
    public void setMapName(int mapId) => UpdateRoomProperties(new() { ["map"] = mapId });

    /// <summary>Only the host's changes count.</summary>
    public void UpdateRoomProperties(JsonObject properties) => HLFusionNetwork.runner?.SetProperties(properties);
}
