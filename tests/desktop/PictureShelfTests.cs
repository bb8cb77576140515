using Strovia.Desktop.Devices;

namespace Strovia.Tests.desktop;

public sealed class PictureShelfTests : IDisposable
{
    private readonly string home = Environment.GetEnvironmentVariable("HOME")!;
    private readonly string folder = Directory.CreateTempSubdirectory("strovia-test").FullName;

    public PictureShelfTests() => Environment.SetEnvironmentVariable("HOME", folder);

    public void Dispose()
    {
        Environment.SetEnvironmentVariable("HOME", home);
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void ASharedPictureLiesAmongThePlayersOwn()
    {
        string picture = Path.Combine(folder, "KO.png");
        var shelf = new PictureShelf();
        Assert.False(shelf.File(picture, "image/*", "", "Strovia"), "there is no picture yet");
        File.WriteAllText(picture, "knock-out");
        Assert.True(shelf.File(picture, "image/*", "", "Strovia"));
        string[] shared = Directory.GetFiles(folder, "KO *.png", SearchOption.AllDirectories);
        Assert.Equal("knock-out", File.ReadAllText(Assert.Single(shared)));
    }
}
