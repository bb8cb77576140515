namespace Strovia.Tests.fight;

public class RigDataTests
{
    [Fact]
    public void AHeldVictimIsLiftedFromTheGroundToThePointOfTheThrow()
    {
        HoldPose startPose = RigData.GetHoldPose("Steve", "grab", 0), endPose = RigData.GetHoldPose("Steve", "grab", 69 / 79f);
        Assert.Equal((0.585f, 0f, 0f), (startPose.X, startPose.Y, startPose.RotZ));
        Assert.Equal((1f, 1f, -35f), (endPose.X, endPose.Y, endPose.RotZ));
        Assert.Equal(RigData.GetHoldPose("Steve", "grab2", 1), RigData.GetHoldPose("Steve_skin1", "grab2", 1));
        Assert.Equal(3, RigData.GetHoldPose("Steve", "grab2", 1).Y);
    }

    [Fact]
    public void AThrowSetsEachPoseOfTheVictimOnce()
    {
        var poseRatios = new List<float>();
        for (int frame = 2; frame <= 80; frame++)
            if (RigData.FindVictimClipFraction("Steve", "grab", (frame - 2) / 79f, (frame - 1) / 79f) is { } ratio) poseRatios.Add(ratio);
        Assert.Equal([0.25f, 0.33f, 0.5f, 0.65f, 0.8f], poseRatios);
    }
}
