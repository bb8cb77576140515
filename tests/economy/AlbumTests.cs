using Strovia.Tests.ui;

namespace Strovia.Tests.economy;

public sealed class AlbumTests : IDisposable
{
    private readonly Session session = new();
    private readonly uiAlbum album;

    public AlbumTests()
    {
        _ = new FakeInput();
        Global.charList = ["Gladius"];
        album = World.Instantiate("uiAlbum")!.Get<uiAlbum>()!;
        FakeInput.Frames(2);
    }

    public void Dispose() => session.Dispose();

    private Node Part(string path) => album.node.Find("Canvas/iPhoneXScaling/" + path)!;

    [Theory]
    [InlineData("Shishima", "sticker")]                         // in the first tier
    [InlineData("Gladius", "sticker")]
    [InlineData("Redoz", "blank")]
    public void OwnedAndFirstTierFightersAreGluedIn(string fighter, string shown)
    {
        Node slot = album.pages.Find("page1/" + fighter)!;
        Assert.Equal([shown], slot.Children.Where(n => n.Active).Select(n => n.Name));
    }

    [Fact]
    public void EveryFighterHasOneSticker()
    {
        string owned = ContentFiles.Lines("tables/fighters.txt").First(line => line.StartsWith("owned ", StringComparison.Ordinal));
        Assert.Equal(owned.Split(' ')[1..].Order(), uiAlbum.Stickers.Order());
    }

    [Theory]
    [InlineData(2, "Araknis")]
    [InlineData(4, "Redoz")]                                    // nobody is missing on the page
    public void ShopOpensAtMissingFighter(int page, string missing)
    {
        Global.charList = [.. uiAlbum.Stickers.Except(["Redoz", "Araknis"])];
        album.showPage(page);
        album.btnDirect();
        Assert.Equal((missing, Global.getCharInfo(missing).starCount), (uiDirect.selectedCharID, uiDirect.starCount));
    }

    [Theory]
    [InlineData(0, 1, false, true)]
    [InlineData(4, 4, true, true)]
    [InlineData(9, 6, true, false)]
    public void PageNumberStaysInRange(int asked, int shown, bool hasBefore, bool hasAfter)
    {
        album.showPage(asked);
        Assert.Equal((shown, hasBefore, hasAfter), (album.pageNo, Part("btnPrev").Active, Part("btnNext").Active));
        Assert.Equal(["book", "page" + shown], album.pages.Children.Where(n => n.Active).Select(n => n.Name));
    }

    [Fact]
    public void TapsZoomAndDragsMoveThePage()
    {
        album.btnBGDrag(new(5, 0));
        Assert.Equal(default, album.pages.LocalPosition);
        album.btnBG();
        Assert.Equal(1, album.scale);                           // the tap ended a drag
        album.btnBG();
        Assert.Equal(2.5f, album.scale);
        Vec2 before = Part("zoomParent/pages/book").Get<Rect>()!.Middle;
        album.btnBGDrag(new(50, -20));
        FakeInput.Frames();
        Vec2 moved = Part("zoomParent/pages/book").Get<Rect>()!.Middle - before;
        Assert.Equal((50, -20), (MathF.Round(moved.x), MathF.Round(moved.y)));
        album.btnBG();
        album.btnBG();
        Assert.Equal(4, album.scale);
        album.btnBG();
        Assert.Equal((1, default(Vec3)), (album.scale, album.pages.LocalPosition));
    }
}
