namespace Strovia.Desktop.Devices;

/// <summary>
/// The state of one gamepad. Sticks and triggers count as buttons with hysteresis: they press at one tilt and release at a smaller one, so that a
/// trembling thumb doesn't press twice.
/// </summary>
internal sealed class Pad
{
    private const int LeftTrigger = 4, RightTrigger = 5;        // the left stick has the axes 0 and 1
    private const float FullTilt = short.MaxValue;
    private const float Pulled = .5f, LetGo = .4f;

    /// <summary>The dead zone: a direction begins beyond the first tilt and ends below the second. A worn stick rests at up to .2.</summary>
    private const float Tilted = .35f, Rests = .25f;

    /// <summary>
    /// How much of the tilt must point in a direction. It begins 30 degrees from the next one, so that nobody ducks by accident while running,
    /// and ends at 15: a stick that is turned round gives eight directions of equal width.
    /// </summary>
    private const float Begins = .5f, Ends = .26f;

    /// <summary>The buttons in the order of SDL, then what sticks and triggers press.</summary>
    [Flags]
    public enum Part
    {
        A = 1, B = 2, X = 4, Y = 8, Back = 16, Guide = 32, Start = 64, LeftStick = 128, RightStick = 256, L = 512, R = 1024,
        Up = 1 << 11, Down = 1 << 12, Left = 1 << 13, Right = 1 << 14,
        TiltUp = 1 << 21, TiltDown = 1 << 22, TiltLeft = 1 << 23, TiltRight = 1 << 24, PullLeft = 1 << 25, PullRight = 1 << 26,
        AnyTilt = TiltUp | TiltDown | TiltLeft | TiltRight,
    }

    private Part down, begun;
    private float x, y;

    /// <summary>Everything that was held since the last frame, however briefly.</summary>
    public Part Held { get; private set; }
    /// <summary>Everything that was pressed since the last frame.</summary>
    public Part Pressed { get; private set; }

    public void Hear(in PadNews news)
    {
        if (!news.IsAxis)
        {
            Set((Part)(1 << news.Number), news.Value != 0);
            return;
        }
        float tilt = news.Value / FullTilt;
        if (news.Number is LeftTrigger or RightTrigger) Pull(news.Number == LeftTrigger ? Part.PullLeft : Part.PullRight, tilt);
        else if (news.Number == 0) x = tilt;
        else if (news.Number == 1) y = tilt;
        if (news.Number <= 1) Tilt();
    }

    /// <summary>Updates <see cref="Held"/> and <see cref="Pressed"/>.</summary>
    /// <param name="isOurs">False while the player is in another window.</param>
    public void Look(bool isOurs)
    {
        (Held, Pressed) = isOurs ? (down | begun, begun) : (0, 0);
        begun = 0;
    }

    private void Pull(Part trigger, float pull) => Set(trigger, pull >= (down.HasFlag(trigger) ? LetGo : Pulled));

    private void Tilt()
    {
        float tilt = MathF.Sqrt(x * x + y * y);
        Point(Part.TiltRight, x / tilt, tilt);
        Point(Part.TiltLeft, -x / tilt, tilt);
        Point(Part.TiltDown, y / tilt, tilt);
        Point(Part.TiltUp, -y / tilt, tilt);
    }

    private void Point(Part way, float share, float tilt) =>
        Set(way, down.HasFlag(way) ? tilt > Rests && share > Ends : tilt > Tilted && share > Begins);

    private void Set(Part part, bool isDown)
    {
        if (isDown && !down.HasFlag(part)) begun |= part;
        down = isDown ? down | part : down & ~part;
    }
}
