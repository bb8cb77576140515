using Strovia.Tests.fight;

namespace Strovia.Tests.match;

public class SnapshotTests
{
    [Fact]
    public void WhoeverComesInReadsHowTheMatchStands()
    {
        var pit = new Pit();
        Assert.Equal("snapshot ", FrameData.getSnapshotStr(200));
        Player steve = pit.Add("Steve", 1, -1.5f), joe = pit.Add("Joe", 2, 1);
        steve.doSpawn("shield");
        (uiFrameManager.state, uiFrameManager.stateFrame, uiFrameManager.pvpSpawnNo[1], uiFrameManager.pvpSpawnNo[2]) = (3, 44, 0, 2);
        FrameData.snaps.Clear();
        FrameData.snapFramesAll();
        FrameData.snapFramesAll();                          // takes the place of the first
        Assert.Equal(3, FrameData.snaps.Count);
        int frame = Global.gameFrame;
        joe.hp = 7.5f;
        pit.Run(10);
        FrameData.takeSnapshot(joe, Global.gameFrame);

        string[] parts = FrameData.getSnapshotStr(Global.gameFrame).Split('|');
        Assert.Equal(3, parts.Length);
        string[] header = parts[0].Split(' ');
        Assert.Equal(("snapshot", "3", "44", "0", "2", ""), (header[0], header[2], header[3], header[4], header[5], header[9]));
        string[] first = parts[1].Split(';'), second = parts[2].Split(';');
        Assert.Equal((52, 52), (first.Length, second.Length));
        Assert.Equal(("p0", "(-1.5,0,0)", "charSteve", "False"), (first[0], first[1], first[45], first[51]));
        Assert.Equal(("e1", "7.5", "2"), (second[0], second[10], second[30]));

        FrameData.eraseHistory(frame + 1);
        Assert.Equal(-1, FrameData.getSnapIdx(joe, Global.gameFrame));
        Assert.True(FrameData.getSnapIdx(joe, frame) >= 0);
    }
}
