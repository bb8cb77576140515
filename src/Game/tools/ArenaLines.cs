namespace Strovia.Game.tools;

/// <summary>
/// The part of the <see cref="FightBook"/> about arenas: how each hurts a crowd that stands in it, drops into it or walks out of it, and where those
/// who fall come back. Fighters to whom nothing happens are left out.
/// </summary>
internal sealed class ArenaLines
{
    private const int Begin = 210, Watched = 1400, LastArena = 99, MostTold = 3;
    private const float Leap = 0.8f, FromAbove = 8;
    private static readonly (string Name, float X, float Y, FighterInput? Way)[] crowd =
    [
        .. Enumerable.Range(-4, 9).Select(static i => ($"standing at {2 * i}", 2f * i, 0.2f, (FighterInput?)null)),
        ("dropped at -4", -4, FromAbove, null), ("dropped at 0", 0, FromAbove, null), ("dropped at 4", 4, FromAbove, null),
        ("walking left", -3, 0, FighterInput.kLeft), ("walking right", 3, 0, FighterInput.kRight),
    ];

    private readonly Player fighter;
    private readonly string name;
    private readonly float begin;
    private readonly List<float> hurt = [], losses = [], leaps = [];
    private Vec3 place;
    private float hp;

    private ArenaLines(int number)
    {
        (name, float x, float y, FighterInput? way) = crowd[number];
        fighter = uiFrameManager.NewFighter("Steve", 1, $"p{number + 1}", 0);
        fighter.HandTo(0);
        fighter.init();
        (begin, fighter.Place, fighter.hp, fighter.maxHP) = (x, new(x, y), 1000, 1000);
        (place, hp) = (fighter.Place, fighter.hp);
        if (way is { } input) fighter.ctrl.addInput(Global.gameFrame, new(input, Global.gameFrame));
    }

    public static IEnumerable<string> All() => Enumerable.Range(0, LastArena).Where(static arena => Templates.Has($"stage{arena}")).SelectMany(Lines);

    private static IEnumerable<string> Lines(int arena)
    {
        new FightSetup(FightForm.Story, 1, "Steve") { Opponents = ["Joe"], Arena = arena, Time = 0, Seed = 7 }.Start();
        while (Global.gameFrame < Begin) World.Step();
        foreach (Player p in GameObj.fighterList)
        {
            p.HandTo(0);
            p.setState(GameObj.ST_STAND);
        }
        ArenaLines[] all = [.. Enumerable.Range(0, crowd.Length).Select(static number => new ArenaLines(number))];
        for (int frame = 1; frame <= Watched; frame++)
        {
            World.Step();
            foreach (ArenaLines one in all) one.Look(frame);
        }
        IEnumerable<string> lines = all.Where(static one => one.HasNews).Select(one => $"arena {arena}, {one.name}: {one.Told()}");
        return Itself(arena) is { IsEmpty: false } own ? [$"arena {arena}, itself: {own}", .. lines] : lines;
    }

    private static Facts Itself(int arena)
    {
        var facts = new Facts();
        if (ArenaInfo.NamesakeOf(arena) is var other && other != arena) facts.Add("looks like", other);
        if (ArenaInfo.TuneOf(arena) is var tune && tune != arena) facts.Add("has the music of", tune);
        if (ArenaInfo.ViewOf(arena) is var view && view != ArenaInfo.UsualView)
            facts.Add("the camera shows", view.Side, view.Above, view.Below, view.Lowest, view.LeastHeight).Add("and goes at", 100 * view.Ease);
        return facts;
    }

    private void Look(int frame)
    {
        if (fighter.hp < hp && hurt.Count < MostTold)
        {
            hurt.Add(frame);
            losses.Add(hp - fighter.hp);
        }
        if ((fighter.Place - place).Length() > Leap && leaps.Count < 2 * MostTold) leaps.AddRange(fighter.Place.x, fighter.Place.y);
        (place, hp) = (fighter.Place, fighter.hp);
    }

    private bool HasNews => hurt.Count + leaps.Count > 0 || Math.Abs(place.x - begin) > 0.1f || place.y > 0.1f;

    private Facts Told()
    {
        var facts = new Facts();
        if (hurt.Count > 0) facts.Add("hurt after", [.. hurt]).Add("loses", [.. losses]);
        if (leaps.Count > 0) facts.Add("is put at", [.. leaps]);
        return facts.Add("ends at", place.x, place.y);
    }
}
