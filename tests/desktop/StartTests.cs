using Strovia.Desktop;
using Strovia.Desktop.Devices;

namespace Strovia.Tests.desktop;

/// <summary>Before the window opens.</summary>
public sealed class StartTests : IDisposable
{
    private readonly string place = Directory.CreateTempSubdirectory("strovia").FullName;

    public void Dispose() => Directory.Delete(place, recursive: true);

    [Theory]
    [InlineData(800, 600, 800, 600)]
    [InlineData(1280, 720, 1280, 720)]
    [InlineData(1366, 728, 1280, 720)]
    [InlineData(1920, 1080, 1280, 720)]
    [InlineData(3840, 2160, 2560, 1440)]
    [InlineData(3440, 1440, 1706, 959)]
    public void TheWindowFitsTheScreen(int width, int height, int windowWidth, int windowHeight) =>
        Assert.Equal((windowWidth, windowHeight), GameWindow.UsualSize((width, height)));

    [Fact]
    public void ASecondGameHasAFolderOfItsOwn()
    {
        string root = Path.Combine(place, "Strovia");
        using var first = new DataFolder(root);
        using (var second = new DataFolder(root)) Assert.Equal((root + "-2", true), (second.Path, second.IsAnothers));
        Assert.Equal((root, false), (first.Path, first.IsAnothers));
    }

    /// <summary>The copy counts its own coins, wherever it goes on; else each would take the other's for its own.</summary>
    [Fact]
    public void ACopiedFolderIsAnotherDevice()
    {
        string first = Path.Combine(place, "first"), second = Path.Combine(place, "second");
        string Start(string folder)
        {
            using var data = new DataFolder(folder);
            return data.CopyId;
        }
        void Copy(string from, string to)
        {
            Directory.CreateDirectory(to);
            foreach (string file in Directory.GetFiles(from)) File.Copy(file, Path.Combine(to, Path.GetFileName(file)), overwrite: true);
        }
        string name = Start(first);
        Assert.Equal(name, Start(first));
        Copy(first, second);
        string other = Start(second);
        Copy(second, first);
        Assert.Distinct([name, other, Start(first)]);
    }

    [Fact]
    public void NobodyNewBeginsBesideAFolderThatCannotBeUsed()
    {
        string root = Path.Combine(place, "Strovia");
        File.WriteAllText(root, "a file");
        Assert.Contains(root, Assert.Throws<DataProblem>(() => new DataFolder(root)).Message);
        Assert.Equal([root], Directory.GetFileSystemEntries(place));
    }

    [Fact]
    public void AFullDiskIsToldOnceAndSoIsItsEnd()
    {
        string folder = Path.Combine(place, "full");
        List<bool> told = [];
        var prefs = new FilePrefs(Path.Combine(folder, "preferences.json")) { Trouble = told.Add };
        File.WriteAllText(folder, "no folder");
        for (int i = 0; i < 2; i++) prefs.Flush();
        File.Delete(folder);
        for (int i = 0; i < 2; i++) prefs.Flush();
        Assert.Equal([true, false], told);
    }
}
