using System.Runtime.CompilerServices;

namespace Strovia.Tests.fight;

public class FightBookTests
{
    /// <summary>Each move of all fighters, and each arena, as "./play book" plays them. Whoever has changed one on purpose accepts the new lines.</summary>
    [Fact]
    public void EverybodyFightsAsInTheBook()
    {
        string different = FightBook.Differences(Book());
        Assert.True(different == "", different);
    }

    private static string Book([CallerFilePath] string here = "") => Path.GetFullPath("../../book.txt", here);
}
