namespace Strovia.Game.stage;

/// <summary>A glitch effect: at random times, parts of the fighter's picture jump aside for a moment, one after the other and in wrong colours.</summary>
public sealed class ZarurarPart : Component
{
    private const int Period = 240, Failure = 40;

    private int frameCount = Failure, endFrame;

    public override void OnStart() => endFrame = Base + Dice.Pictures.Next(100) + 100;

    /// <summary>Start of the running period, in game frames.</summary>
    private static int Base => Math.Abs(Global.gameFrame / Period) * Period;

    public override void OnStep()
    {
        frameCount++;
        if (Global.gameFrame + 2 * Period < endFrame) endFrame = NextFailure();      // a new match
        if (endFrame < Global.gameFrame)
        {
            frameCount = 0;
            endFrame = NextFailure();
        }
        Get<Figure>().Failure = frameCount is > 0 and < Failure ? frameCount / (float)Failure : -1;
    }

    private static int NextFailure() => Base + Dice.Pictures.Next(4) * 40 + 40;
}
