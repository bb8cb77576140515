using Strovia.Game.movescripts;
using static Strovia.Game.fight.GameObj;

namespace Strovia.Tests.movescripts;

/// <summary>A fighter with moves also needs everything else that docs/adding.md names.</summary>
public class NewFighterTests
{
    [Fact]
    public void EveryFighterWithMovesIsComplete()
    {
        World.Reset();
        string[] voices = [.. ContentFiles.ReadLines("sound/effects.txt").Select(l => l.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            .Where(w => w is ["fighter", ..]).Select(w => w[1])];
        string[] players = Array.Find(ContentFiles.ReadLines("tables/fighters.txt"), static line => line.StartsWith("owned "))!.Split(' ');
        HashSet<string> known = ["BalorSpawn", "ClemSpawn", "MessSpawn", "VediVazar",
            .. ((string[])["fighters", "drafts", "stages", "arcade"]).SelectMany(static table => ContentFiles.ReadLines($"tables/{table}.txt"))
            .SelectMany(static line => line.Split(' ', ',', '=')).Select(CharInfo.BaseName)];
        List<string> lacks = [];
        foreach (Type script in typeof(MoveScript).Assembly.GetTypes().Where(t => !t.IsAbstract && t.IsSubclassOf(typeof(MoveScript))))
        {
            string id = script.Name;
            var info = new CharInfo(id);
            void Need(bool has, string what) { if (!has) lacks.Add($"{id}: {what}"); }
            Need(info.type != 0, "a row in tables/roster.txt");
            Need(MoveScripts.Get(GetCharNo(id))?.GetType() == script, "a line in movescripts/MoveScripts.cs");
            Need(SpriteSheets.FighterIds.Contains(id), "a row in look/fighters.tsv");
            Need(voices.Contains(id), "a line \"fighter\" in sound/effects.txt");
            Need(known.Contains(id), "a place where he is met: tables/fighters.txt, drafts.txt or stages.txt");
            if (info.starCount == 0 || (!info.hasSuper && !players.Contains(id))) continue;
            foreach (var (isNeeded, move) in (ReadOnlySpan<(bool, string)>)[(true, "X"), (true, "Y"), (true, "UpA"), (info.hasSuper, "Super"),
                (info.hasJumpX, "JumpX"), (info.hasJumpY, "JumpY"), (info.hasJumpSuper, "JumpSuper")])
                Need(!isNeeded || Services.Locale.GetText($"char{id}{move}") != "", $"char{id}{move} in texts/en.tsv");
        }
        ListAssert.AssertNone("A fighter lacks", lacks);
    }
}
