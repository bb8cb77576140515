using System.Text.Json.Nodes;

namespace Strovia.Tests.desktop;

public class LicenceTests
{
    /// <summary>
    /// Whoever gives the game away gives its libraries away too, those of all systems. Each licence is called as the names of its libraries
    /// begin; that of "Microsoft" has .NET as well.
    /// </summary>
    [Fact]
    public void EveryLibraryThatIsPublishedHasItsLicence()
    {
        JsonNode published = JsonNode.Parse(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Strovia.deps.json")))!;
        string[] libraries = [.. published["libraries"]!.AsObject().Where(static l => (string?)l.Value!["type"] == "package").Select(static l => l.Key)];
        string[] licences = [.. Directory.GetFiles(Path.Combine(AppContext.BaseDirectory, "licences")).Select(Path.GetFileNameWithoutExtension)];
        Assert.NotEmpty(libraries);
        Lists.AssertNone("src/Desktop/licences lacks", libraries.Where(library => !licences.Any(library.StartsWith)));
        Lists.AssertNone("No library needs the licence", licences.Where(licence => !libraries.Any(library => library.StartsWith(licence))));
    }
}
