using Strovia.Tests.fight;

namespace Strovia.Tests.match;

public class SnapshotTests
{
    [Fact]
    public void ASnapshotHoldsTheStateOfTheMatch()
    {
        var arena = new TestArena();
        Assert.Equal("snapshot ", FrameData.getSnapshotStr(200));
        Player steve = arena.Add("Steve", 1, -1.5f), joe = arena.Add("Joe", 2, 1);
        steve.doSpawn("shield");
        (uiFrameManager.state, uiFrameManager.stateFrame, uiFrameManager.pvpSpawnNo[1], uiFrameManager.pvpSpawnNo[2]) = (3, 44, 0, 2);
        FrameData.snapFramesAll();
        int frame = Global.gameFrame;
        arena.Run(10);
        FrameData.snapFramesAll();                          // replaces the first
        Assert.Equal((3, -1, 1), (FrameData.snaps.Count, FrameData.getSnapIdx(joe, frame), FrameData.getSnapIdx(joe, Global.gameFrame)));
        arena.Run(5);
        joe.hp = 7.5f;
        joe.grabAnim = "grab|e9;1";                         // other machines may send any text
        FrameData.takeSnapshot(joe, Global.gameFrame);

        string text = FrameData.getSnapshotStr(Global.gameFrame);
        string[] parts = text.Split('|'), header = parts[0].Split(' '), first = parts[1].Split(';'), second = parts[2].Split(';');
        Assert.Equal((3, 52, 52), (parts.Length, first.Length, second.Length));
        Assert.Equal(("snapshot", "3", "44", "0", "2", ""), (header[0], header[2], header[3], header[4], header[5], header[9]));
        Assert.Equal(("p0", "(-1.5,0,0)", "charSteve", "False"), (first[0], first[1], first[45], first[51]));
        Assert.Equal(("e1", "7.5", "2", ""), (second[0], second[10], second[30], second[39]));
        FrameData read = FrameData.ReadSnapshot(text)[1];
        Assert.Equal(("e1", "Joe", 7.5f, joe.Position, 3, 44), (read.objectID, read.FighterID, read.hp, read.pos, read.gameState, read.gameStateFrame));
    }

    [Theory]
    [InlineData("charJoe", "charNobody")]
    [InlineData("7.5", "NaN")]
    [InlineData("7.5", "99999999999")]
    [InlineData(";", "")]
    [InlineData("snapshot 0 3", "snapshot 0 99999999999")]
    public void ImpossibleSnapshotsAreRejected(string valid, string invalid)
    {
        Player joe = new TestArena().Add("Joe", 2, 1);
        joe.hp = 7.5f;
        FrameData.takeSnapshot(joe, 200);
        string text = FrameData.getSnapshotStr(200);
        Assert.Single(FrameData.ReadSnapshot(text));
        Assert.Contains(valid, text);
        Assert.Throws<InvalidDataException>(() => FrameData.ReadSnapshot(text.Replace(valid, invalid)));
    }
}
