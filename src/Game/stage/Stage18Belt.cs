namespace Strovia.Game.stage;

/// <summary>A conveyor belt that carries fighters to the left, and machines at both ends of the hall that throw them back.</summary>
public sealed class Stage18Belt : Hazard
{
    private const float LeftEndX = -8.8f, RightEndX = 8.2f, BeltRightX = -3.8f, MaxCarryHeight = 1.5f;
    private const int Cooldown = 20, InvincibleFrames = 50;

    /// <summary>Length after which the pattern of the belt's links repeats.</summary>
    private const float LinkLength = 1.5f;

    private static readonly Vec3 pushVel = new(-0.02f, 0);

    private Node beltLinks = null!;

    public override void OnStart()
    {
        base.OnStart();
        beltLinks = node.Part("links");
    }

    public override void doFrame()
    {
        beltLinks.LocalPosition = pushVel * (Global.gameFrame % (int)(LinkLength / -pushVel.x));
        if (Global.Match.IsRoundOver || Global.Match.state == MatchRecord.ST_READY) return;
        for (int i = 0; i < fighterList.Count; i++)
        {
            if (fighterList[i] is not Player fighter || fighter.shakeFrame > 0 || !CanStrike(fighter, Cooldown)) continue;
            Vec3 fighterPos = fighter.Position;
            if (fighterPos.x < LeftEndX) Strike(fighter, -8.7f, true, InvincibleFrames);
            else if (fighterPos.x > RightEndX)
            {
                fighter.vel.x = 0;
                Strike(fighter, 8, false, InvincibleFrames);
            }
            else if (fighterPos.x < BeltRightX && fighterPos.y < MaxCarryHeight) fighter.doMove(pushVel);
        }
    }
}
