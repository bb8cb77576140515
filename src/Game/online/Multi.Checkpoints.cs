namespace Strovia.Game.online;

// Each second the host of a versus match tells how it stood two seconds ago. Whoever has played the same fight finds it in his own
// history; who hasn't takes it over and plays forward from there.
public partial class Multi
{
    private const int CheckpointEvery = 10, FarAhead = 1000, FarBehind = 500, LongHistory = 100;
    /// <summary>The host sends one each 50 steps; after a break of the line many come at once.</summary>
    private const int StepsBetweenCheckpoints = 25;
    /// <summary>So old is a checkpoint. After twice that it is of this round on a slow line too.</summary>
    private const int CheckpointAge = 100, SettledFrames = 2 * CheckpointAge;

    public static void sendGameState(in GameState gs)
    {
        if (Room == null) return;
        byte[] message = new byte[1 + GameState.Size];
        message[0] = (byte)RoomCall.GameState;
        GameState.Bytes(gs).CopyTo(message.AsSpan(1));
        HLFusionNetwork.Line.Send(message);
    }

    internal static void receiveCheckpoint(ReadOnlySpan<byte> bytes)
    {
        if (Common.frameCount < Global.Room.nextCheckpointStep || !GameState.TryRead(bytes, out GameState gs)) return;
        Global.Room.nextCheckpointStep = Common.frameCount + StepsBetweenCheckpoints;
        uiFrameManager.CatchUp();
        RpcReceiveGameState(gs);
    }

    public static void RpcReceiveGameState(GameState gs)
    {
        List<Checkpoint> known = uiFrameManager.gameStateList;
        if (!Global.isPVP || (known.Count > 0 && uiFrameManager.state == uiFrameManager.ST_READY)) return;
        bool isNew = !Exists(uiFrameManager.instance) || !Exists(Global.rootRoom);
        if (isNew && !Global.hasGameStatus) return;         // without it nobody here would know who waits for a fight
        if (isNew && Exists(uiLobbyFusion.Instance) && uiLobbyFusion.Instance.IsPainting) return;        // the next one comes in a second
        if (isNew) EnterMatch(gs);
        if (known.Count == 0 && !isNew) return;             // the next match begins here by itself
        if (!isNew && HasMovedOn(gs)) FollowTo(gs);
        if (Global.isAsync)
        {
            if (isNew || HasMissedRound(gs)) uiFrameManager.TakeOver(gs);
            return;
        }
        Checkpoint? own = known.Count > 0 ? known[Math.Clamp(gs.gameFrame, 0, uiFrameManager.getReplayEnd()) / CheckpointEvery] : null;
        if (own != null && GameState.AreEqual(own.record, gs)) return;
        if (gs.gameFrame > Global.gameFrame + FarAhead)
        {
            Services.Log.Line($"{Global.gameFrame} ignore snap from future {gs.gameFrame}");
            return;
        }
        if (known.Count > LongHistory && gs.gameFrame < Global.gameFrame - FarBehind)
        {
            Services.Log.Line($"{Global.gameFrame} ignore snap from too far back {gs.gameFrame}");
            return;
        }
        Services.Log.Line($"{Global.gameFrame} takes over the host's frame {gs.gameFrame}");
        Global.stageID = gs.stageID;                        // after a victory the next one, while the last arena still stands
        Global.Room.isDisputed |= own == null || !IsOtherChance(own.record, gs);
        uiFrameManager.adoptGameState(gs);
        PoseIntros();
    }

    /// <summary>
    /// Only the random numbers of the round to come differ, and nobody has seen one. During the fight they decide about critical hits, and a host
    /// could choose them for each of his own.
    /// </summary>
    private static bool IsOtherChance(GameState own, in GameState hosts)
    {
        own.commonRndID = hosts.commonRndID;
        return hosts.state == uiFrameManager.ST_READY && GameState.AreEqual(own, hosts);
    }

    /// <summary>Whoever has just come gets his screen and arena here.</summary>
    private static void EnterMatch(in GameState gs)
    {
        (Global.stageID, Global.diffID, Global.currentStageInfo) = (gs.stageID, gs.diffID, new StageInfo(gs.stageID));
        if (!Exists(uiFrameManager.instance)) Instantiate("uiGame");
        if (Exists(Global.rootRoom)) return;
        Instantiate("stage" + Global.currentStageInfo.mapID);
        Global.gameFrame = gs.gameFrame + CheckpointAge;    // what has happened since is played at once
    }

    /// <summary>The host fights in the next arena, and this machine hung while the last match ended.</summary>
    private static bool HasMovedOn(in GameState gs) =>
        gs.state is uiFrameManager.ST_GAME or uiFrameManager.ST_KO && uiFrameManager.state is uiFrameManager.ST_GAME or uiFrameManager.ST_KO
        && new StageInfo(gs.stageID).mapID != Global.currentStageInfo.mapID;

    /// <summary>Both fight on, but after another number of knock-outs: where each decides for himself, the host's count holds.</summary>
    private static bool HasMissedRound(in GameState gs) =>
        gs.state == uiFrameManager.ST_GAME && uiFrameManager.state == uiFrameManager.ST_GAME && uiFrameManager.stateFrame > SettledFrames
        && (gs.pvpSpawnNo[0], gs.pvpSpawnNo[1]) != (uiFrameManager.pvpSpawnNo[1], uiFrameManager.pvpSpawnNo[2]);

    private static void FollowTo(in GameState gs)
    {
        Global.currentStageInfo = new StageInfo(gs.stageID);
        uiFrameManager.ResetMatch();
        Global.gameFrame = gs.gameFrame;
    }

    /// <summary>A record doesn't hold how far an entrance has got.</summary>
    private static void PoseIntros()
    {
        foreach (GameObj f in GameObj.fighterList)
        {
            if (f.state == GameObj.ST_PREINTRO) f.doAnim("intro", 0, 0);
            if (f.state == GameObj.ST_INTRO) FrameData.doAnim(f, "intro", 150, 0, true);
        }
    }
}
