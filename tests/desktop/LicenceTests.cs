using System.Text.Json.Nodes;

namespace Strovia.Tests.desktop;

public class LicenceTests
{
    /// <summary>
    /// The published game contains libraries for all systems, so it must contain their licences. A licence file has the name with which its libraries
    /// begin; "Microsoft" is also that of .NET.
    /// </summary>
    [Fact]
    public void EveryPublishedLibraryHasALicence()
    {
        JsonNode dependencies = JsonNode.Parse(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Strovia.deps.json")))!;
        string[] libraries = [.. dependencies["libraries"]!.AsObject().Where(static l => (string?)l.Value!["type"] == "package").Select(static l => l.Key)];
        string[] licences = [.. Directory.GetFiles(Path.Combine(AppContext.BaseDirectory, "licences")).Select(Path.GetFileNameWithoutExtension)];
        Assert.NotEmpty(libraries);
        ListAssert.AssertNone("src/Desktop/licences lacks", libraries.Where(library => !licences.Any(library.StartsWith)));
        ListAssert.AssertNone("No library needs the licence", licences.Where(licence => !libraries.Any(library => library.StartsWith(licence))));
    }
}
