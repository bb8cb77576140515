using Strovia.Game.match;

namespace Strovia.Tests.match;

public class RollbackTests
{
    public static TheoryData<string> Fighters => [.. SpriteSheets.Fighters.Where(id => !id.Contains('_'))];

    /// <summary>Every fighter has his turn here, those that come later too. A longer run: ./play fight A B --rollback.</summary>
    [Theory, MemberData(nameof(Fighters))]
    public void FramesThatRunAgainEndAlike(string fighter)
    {
        World.Reset();
        var output = new StringWriter();
        int result = FightRunner.Run([fighter, "Steve", "--hands", "--rollback", "--frames", "600"], output);
        Assert.True(result == 0, output.ToString());
    }
}
