using Strovia.Tests.ui;

namespace Strovia.Tests.economy;

public sealed class AlbumTests : IDisposable
{
    private readonly TestSession session = new();
    private readonly FakeInput input = new();
    private readonly uiAlbum album;

    public AlbumTests()
    {
        Global.charList = ["Gladius"];
        album = World.Instantiate("uiAlbum")!.Get<uiAlbum>()!;
        FakeInput.RunFrames(2);
    }

    public void Dispose() => session.Dispose();

    private Node FindPart(string path) => album.node.Find("Canvas/iPhoneXScaling/" + path)!;

    [Theory]
    [InlineData("Shishima", "sticker")]                         // in the first tier
    [InlineData("Gladius", "sticker")]
    [InlineData("Redoz", "blank")]
    public void OwnedAndFirstTierFightersAreGluedIn(string fighter, string visiblePart)
    {
        Node slot = album.pages.Find("page1/" + fighter)!;
        Assert.Equal([visiblePart], slot.Children.Where(n => n.Active).Select(n => n.Name));
    }

    [Fact]
    public void EveryFighterHasOneSticker()
    {
        string ownableLine = ContentFiles.ReadLines("tables/fighters.txt").First(line => line.StartsWith("owned ", StringComparison.Ordinal));
        Assert.Equal(ownableLine.Split(' ')[1..].Order(), uiAlbum.Stickers.Order());
    }

    [Theory]
    [InlineData(2, "Araknis")]
    [InlineData(4, "Redoz")]                                    // nobody is missing on the page
    public void ShopOpensAtMissingFighter(int page, string missingFighter)
    {
        Global.charList = [.. uiAlbum.Stickers.Except(["Redoz", "Araknis"])];
        album.showPage(page);
        album.btnDirect();
        Assert.Equal((missingFighter, Global.getCharInfo(missingFighter).starCount), (uiDirect.selectedCharID, uiDirect.starCount));
    }

    [Theory]
    [InlineData(0, 1, false, true)]
    [InlineData(4, 4, true, true)]
    [InlineData(9, 6, true, false)]
    public void PageNumberStaysInRange(int requestedPage, int shownPage, bool hasPrevious, bool hasNext)
    {
        album.showPage(requestedPage);
        Assert.Equal((shownPage, hasPrevious, hasNext), (album.pageNo, FindPart("btnPrev").Active, FindPart("btnNext").Active));
        Assert.Equal(["book", "page" + shownPage], album.pages.Children.Where(n => n.Active).Select(n => n.Name));
    }

    [Fact]
    public void ADragThatComesBackAndAPinchAreNoTaps()
    {
        album.btnZoom();
        FakeInput.RunFrames(60);
        foreach (float x in (float[])[640, 400, 633]) input.Touch(new(x, 340));
        input.ReleasePointer();
        for (int i = 0; i < 10; i++)
        {
            input.ExtraFingers = [(7, new(700 + 10 * i, 340))];
            input.Touch(new(600 - 10 * i, 340));
        }
        input.ExtraFingers = [];
        input.ReleasePointer();
        Assert.Equal(2.5f, album.scale);
    }

    [Fact]
    public void TapZoomsAndDragMovesPage()
    {
        Press(new Vec2(50, 0));
        Assert.Equal((1, default(Vec3)), (album.scale, album.pages.LocalPosition));
        Press(new(1, 2), new(-2, -1), new(1, 2));               // the mouse trembles
        Assert.Equal(2.5f, album.scale);
        Vec2 oldMiddle = FindPart("zoomParent/pages/book").Get<Rect>()!.Middle;
        Press(new Vec2(50, -20));
        FakeInput.RunFrames();
        Vec2 movement = FindPart("zoomParent/pages/book").Get<Rect>()!.Middle - oldMiddle;
        Assert.Equal((50, -20), (MathF.Round(movement.x), MathF.Round(movement.y)));
        Press();
        Assert.Equal(4, album.scale);
        Press();
        Assert.Equal((1, default(Vec3)), (album.scale, album.pages.LocalPosition));
    }

    /// <summary>The place that is clicked comes into the middle, from wherever the page is.</summary>
    [Fact]
    public void ClickZoomsInOnItsPlace()
    {
        FakeInput.RunFrames(60);
        foreach (Node slot in album.pages.Part("page1").Children.Where(static child => child.Find("sticker") != null).Take(2))
        {
            input.Click(slot);
            FakeInput.RunFrames();
            Vec2 distance = slot.Get<Rect>()!.Middle - album.zoomParent.Get<Rect>()!.Middle;
            Assert.Equal((0, 0), (MathF.Round(distance.x), MathF.Round(distance.y)));
        }
    }

    private void Press(params Vec2[] movements)
    {
        album.btnBGDn(new(640, 360));
        foreach (Vec2 movement in movements) album.btnBGDrag(movement);
        album.btnBG();
    }
}
