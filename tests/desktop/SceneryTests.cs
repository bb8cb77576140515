using Strovia.Desktop.Arenas;
using Strovia.Desktop.Drawing;
using Strovia.Desktop.Effects;

namespace Strovia.Tests.Desktop;

/// <summary>The look's files are written by hand: a wrong word must not wait for somebody who plays that arena or that fighter.</summary>
public class SceneryTests
{
    [Fact]
    public void EveryArenaCanBePainted()
    {
        foreach (Backdrop arena in Backdrop.All.Values)
        {
            using var scenery = new BakedBackdrop(arena, windowHeight: 45);
            Assert.Contains(scenery.Pieces, piece => piece is { Depth: 1, Tiles.Length: > 0 });
        }
    }

    [Fact]
    public void EveryEffectProjectileAndItemCanBePainted()
    {
        using var atlas = new Atlas(2048, hasMipmaps: false);
        List<string> wrong = [];
        foreach (Block block in Block.All)
            if (Record.Exception(() => new BakedEffect(block.Name, null, atlas)) is { } e) wrong.Add($"{block.Name}: {e.Message}");
        Assert.Empty(wrong);
    }
}
