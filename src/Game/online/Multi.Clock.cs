namespace Strovia.Game.online;

// The host's count of game frames is the one that holds. The others ask for it once a second and let theirs drift towards it.
public partial class Multi
{
    private const int JumpFrames = 50, CalmFrames = 200, FastestCorrection = 12;
    /// <summary>Game frames that are played at once; who has hung for longer needs some answers more.</summary>
    private const int LongestJump = 2000;
    /// <summary>Steps from a question to its answer.</summary>
    private const int LongestWay = 100;
    /// <summary>Game frames by which an honest clock may seem to run faster than time, or to have stood still without anybody's noticing.</summary>
    private const int Stutter = 100;

    /// <summary>Game frames that time had room for, whether this machine has kept up or not.</summary>
    private static int Due => Common.frameCount + LostSteps;

    /// <summary>A match begins. When the host began it earlier, both may still be about to enter the ring.</summary>
    internal static void BelieveClock()
    {
        Global.Room.matches++;
        (Global.Room.askedFrame, Global.Room.hostsFrame, Global.Room.hostsLead) = (null, 0, uiFrameManager.ReadyFrames - Due);
    }

    /// <summary>
    /// Whoever hosts could let time run while the other stands still, or take it back when he has lost. After a long picture this counts only with
    /// the next step, so it is looked at before the next question.
    /// </summary>
    private static bool IsClockTrue => Global.Room.hostsFrame - Due <= Global.Room.hostsLead + Stutter;

    private static void Dispute(string reason)
    {
        if (!Global.Room.isDisputed) Services.Log.Line($"{Global.gameFrame} disputes the match: {reason}");
        Global.Room.isDisputed = true;
    }

    public static void sendRift()
    {
        if (!IsClockTrue) Dispute("time runs");
        if (Global.Room.askedFrame == Global.gameFrame) return;             // the fight stands, and has been asked about
        (Global.Room.askedFrame, Global.Room.askedAt) = (Global.gameFrame, Due);
        Room?.RPCReceiveRift(Global.GetPhotonPlrID(), Global.gameFrame);
    }

    public static void receiveRift(int sentPhotonPlrID, int sentFrame)
    {
        if (uiFrameManager.state == uiFrameManager.ST_CHALLENGER) return;           // the asker may be in a match already that this one breaks off
        if (Global.isHost()) Room?.RPCReceiveHostRift(sentPhotonPlrID, Global.gameFrame, sentFrame, Global.Room.matches);
    }

    /// <summary>
    /// The host answers: the way back took half of the steps since the question. Game frames don't tell, since they stand still while a line is broken.
    /// </summary>
    /// <param name="match">In which match he is, by his count.</param>
    public static void receiveHostRift(int sentPhotonPlrID, int hostGameFrame, int sentFrame, int match)
    {
        if (Global.isHost() || sentPhotonPlrID != Global.GetPhotonPlrID() || sentFrame != Global.Room.askedFrame) return;
        Global.Room.askedFrame = null;
        (int own, int hosts) = Global.Room.answered;
        Global.Room.answered = (Global.Room.matches, match);
        if (Global.Room.matches == own != (match == hosts)) return;       // one of both has begun the next one
        uiFrameManager.CatchUp();
        int now = Global.gameFrame, way = Due - Global.Room.askedAt;
        if (way > LongestWay) return;                       // a line was broken, nobody knows on which half of the way
        Global.Room.hostsFrame = hostGameFrame;
        Global.Room.hostsLead = Math.Min(Global.Room.hostsLead, hostGameFrame - Global.Room.askedAt);
        Global.myPings[Global.myPingsNo] = (int)Math.Round(way / 2.0);
        Global.myPingsNo = (Global.myPingsNo + 1) % Global.myPings.Length;
        Global.myLag = Global.GetMyLag();
        int host = Math.Clamp(hostGameFrame + Global.myLag, now - LongestJump, now + LongestJump);
        Global.riftSwing += Vote(host - now);
        if (Math.Abs(host - now) > JumpFrames && Global.isAsync)
        {
            // Nothing can be played again here, so time runs faster or slower. Between two stages the counts don't belong together.
            if (uiFrameManager.state == uiFrameManager.ST_GAME) Global.riftCorrect = Math.Sign(host - now) * FastestCorrection;
            Global.riftSwing = 0;
            return;
        }
        if (Math.Abs(host - now) > JumpFrames)
        {
            Services.Log.Line($"force game frame {now} to {host}");
            if (host < now - Stutter) Dispute("time runs back");
            uiFrameManager.forceFrame(host);
            return;
        }
        if (Global.adjustFrame < now && Global.adjustFrame <= 0)
        {
            if (uiFrameManager.isPlaying) uiFrameManager.forceFrame(host);
            else Global.gameFrame = host;
        }
        Global.riftCorrect = Math.Sign(Global.riftSwing) * Correction(Math.Abs(Global.riftSwing));
        if (Global.riftCorrect != 0) Global.riftSwing = 0;  // small votes add up, or a clock could be some frames late for ever
        Global.adjustFrame = Global.gameFrame + CalmFrames;
    }

    private static int Vote(int ahead) => Math.Sign(ahead) * Math.Abs(ahead) switch { >= 30 => 20, >= 10 => 6, >= 2 => 1, _ => 0 };

    private static int Correction(int swing) => swing switch { > 20 => FastestCorrection, > 10 => 6, > 5 => 3, > 2 => 1, _ => 0 };
}
