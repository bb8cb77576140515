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

        string snapshotText = FrameData.getSnapshotStr(Global.gameFrame);
        string[] objectTexts = snapshotText.Split('|'), header = objectTexts[0].Split(' '), steveFields = objectTexts[1].Split(';'),
            joeFields = objectTexts[2].Split(';');
        Assert.Equal((3, 52, 52), (objectTexts.Length, steveFields.Length, joeFields.Length));
        Assert.Equal(("snapshot", "3", "44", "0", "2", ""), (header[0], header[2], header[3], header[4], header[5], header[9]));
        Assert.Equal(("p0", "(-1.5,0,0)", "charSteve", "False"), (steveFields[0], steveFields[1], steveFields[45], steveFields[51]));
        Assert.Equal(("e1", "7.5", "2", ""), (joeFields[0], joeFields[10], joeFields[30], joeFields[39]));
        FrameData readJoe = FrameData.ReadSnapshot(snapshotText)[1];
        Assert.Equal(("e1", "Joe", 7.5f, joe.Position, 3, 44),
            (readJoe.objectID, readJoe.FighterID, readJoe.hp, readJoe.pos, readJoe.gameState, readJoe.gameStateFrame));
    }

    [Theory]
    [InlineData("charJoe", "charNobody")]
    [InlineData("7.5", "NaN")]
    [InlineData("7.5", "99999999999")]
    [InlineData(";", "")]
    [InlineData("snapshot 0 3", "snapshot 0 99999999999")]
    public void ImpossibleSnapshotsAreRejected(string validText, string invalidText)
    {
        Player joe = new TestArena().Add("Joe", 2, 1);
        joe.hp = 7.5f;
        FrameData.takeSnapshot(joe, 200);
        string snapshotText = FrameData.getSnapshotStr(200);
        Assert.Single(FrameData.ReadSnapshot(snapshotText));
        Assert.Contains(validText, snapshotText);
        Assert.Throws<InvalidDataException>(() => FrameData.ReadSnapshot(snapshotText.Replace(validText, invalidText)));
    }
}
