using Strovia.Desktop.Devices;
using static Strovia.Desktop.Devices.Pad;

namespace Strovia.Tests.desktop;

public class PadTests
{
    private const int LeftTrigger = 4;
    private const Part Ways = Part.AnyTilt;

    private readonly Pad pad = new();

    private void Tilt(int axis, float tilt) => pad.Hear(new(0, true, axis, (int)(tilt * short.MaxValue)));

    private void Point(double degrees, float tilt)
    {
        Tilt(0, tilt * (float)Math.Cos(degrees * Math.PI / 180));
        Tilt(1, tilt * (float)Math.Sin(degrees * Math.PI / 180));
        pad.Look(isOurs: true);
    }

    [Theory]
    [InlineData(.5f)]
    [InlineData(.8f)]
    [InlineData(1)]
    public void TheStickHasEightDirectionsOfEqualWidth(float tilt)
    {
        Dictionary<Part, int> widths = [];
        for (int degree = -90; degree < 720; degree++)
        {
            Point(degree, tilt);
            if (degree >= 0) widths[pad.Held & Ways] = widths.GetValueOrDefault(pad.Held & Ways) + 1;
        }
        Assert.Equal(8, widths.Count);
        Assert.All(widths.Values, width => Assert.InRange(width, 2 * 42, 2 * 48));
    }

    [Fact]
    public void RunningDoesNotDuckByAccident()
    {
        for (int degree = -29; degree < 30; degree++)
        {
            Point(degree, 1);
            Assert.Equal(Part.TiltRight, pad.Held);
        }
    }

    [Fact]
    public void DeadZoneAndHysteresisPreventExtraPresses()
    {
        for (int i = 0; i < 20; i++)
        {
            Point(i * 70, .2f);                             // a worn stick at rest
            Tilt(LeftTrigger, .1f + i % 2 * .3f);
            Assert.Equal((0, 0), ((int)pad.Held, (int)pad.Pressed));
        }
        Point(0, 0);
        int presses = 0;
        for (int i = 0; i < 20; i++)
        {
            Tilt(LeftTrigger, .45f + i % 2 * .1f);
            Point(0, .3f + i % 2 * .1f);
            if (pad.Pressed != 0) presses++;
        }
        Assert.Equal((1, Part.TiltRight | Part.PullLeft), (presses, pad.Held));
    }

    [Fact]
    public void ATapBetweenTwoPicturesIsAPress()
    {
        pad.Hear(new(0, false, 0, 1));
        pad.Hear(new(0, false, 0, 0));
        pad.Look(isOurs: true);
        Assert.Equal((Part.A, Part.A), (pad.Held, pad.Pressed));
        pad.Look(isOurs: true);
        Assert.Equal((0, 0), ((int)pad.Held, (int)pad.Pressed));
        pad.Hear(new(0, false, 0, 1));
        pad.Look(isOurs: false);                            // pressed while another window had the focus
        pad.Look(isOurs: true);
        Assert.Equal((Part.A, 0), (pad.Held, (int)pad.Pressed));
    }
}
