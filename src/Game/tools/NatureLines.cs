namespace Strovia.Game.tools;

/// <summary>The part of the <see cref="FightBook"/> about what sets a fighter apart besides the moves. Most fighters have no such line.</summary>
internal static class NatureLines
{
    private const int LastStage = 65;
    private static readonly (string Name, int Number)[] states =
        [.. typeof(FightStates).GetFields().Where(static f => f.IsLiteral && f.FieldType == typeof(int)).Select(static f => (f.Name, (int)f.GetRawConstantValue()!))];

    public static IEnumerable<string> All()
    {
        new FightSetup(FightForm.Story, 1, "Steve") { Opponents = ["Joe"] }.Prepare();
        return FighterLines.Everybody.Select(static id => (id, Facts: Of(id))).Where(static of => !of.Facts.IsEmpty).Select(static of => $"{of.id}, besides: {of.Facts}");
    }

    private static Facts Of(string id)
    {
        Player me = MoveChart.Nobody(id);
        MoveScript nature = me.Nature!;
        var facts = new Facts();
        foreach (Quirk quirk in Enum.GetValues<Quirk>())
        {
            int[] its = [.. states.Select(static s => s.Number).Distinct().Where(state => quirk != Quirk.None && nature.QuirksOf(state).HasFlag(quirk))];
            if (its.Length > 0) facts.Add($"{quirk} in", string.Join('/', its.Select(state => NameOf(state, id))));
        }
        void Tell(bool isSo, string name, string word) { if (isSo) facts.Add(name, word); }
        Tell(nature.EscapesWithY, "escapes with", "Y");
        Tell(nature.EvadesShots, "evades", "shots");
        Tell(!nature.Explodes, "never", "explodes");
        Tell(nature.BossSpawns.Length > 0, "as a boss calls", string.Join('/', nature.BossSpawns));
        Tell(nature.HitEffect != null, "his blows show", $"{nature.HitEffect}");
        Tell(nature.SupersAtOnce, "uses his super at", "once");
        Tell(nature.CopiesNearest, "copies the", "nearest");
        Tell(!nature.IsMasked, "hidden by no", "mask");
        foreach (WeaponRecord shot in WeaponRecord.All.Where(shot => shot.of == id))
        {
            Tell(shot.ofSuper, "his super throws", shot.name);
            Tell(shot.sparesAllies, "allies are spared by", shot.name);
            if (shot.throughGuard > 0) facts.Add($"guards let through of {shot.name}", shot.throughGuard);
        }
        float[] quick = [.. Enumerable.Range(0, 3).Where(nature.IsQuick).Select(static difficulty => (float)difficulty)];
        if (quick.Length > 0) facts.Add("quick at difficulty", quick);
        if (nature.HomeArena != 1) facts.Add("last boss in arena", nature.HomeArena);
        for (Global.diffID = 0; Global.diffID < 3; Global.diffID++)
            if (nature.LadderBonus is var (health, damage) && health + damage > 0) facts.Add($"stronger on the ladder at difficulty {Global.diffID} by", health, damage);
        Global.diffID = 1;
        AddStory(facts, me);
        AddLooks(facts, nature, id);
        return facts;
    }

    /// <summary>The name of a state. Several fighters have states of their own with the same number.</summary>
    private static string NameOf(int state, string id) =>
        states.Where(s => s.Number == state).OrderByDescending(s => s.Name.Contains(id, StringComparison.OrdinalIgnoreCase)).First().Name;

    /// <summary>How the fighter is as an opponent in the story, at each stage where that changes.</summary>
    private static void AddStory(Facts facts, Player me)
    {
        MoveScript nature = me.Nature!;
        me.teamID = 2;
        Follow("comes as a helper with", [1, 1], () => nature.StrengthOf(me) is { } s ? [s.Health, s.Damage] : [1, 1]);
        if (nature.StrengthOf(me) is { } helper) facts.Add("between players", helper.DuelHealth, helper.DuelDamage);
        Follow("drops through floors", [1], () => [nature.MayDrop(me) ? 1 : 0]);
        float charge = me.info.chargeSpeedS;
        Follow("super meter begins with and is full after", [0, MathF.Round(1 / charge)], () =>
        {
            (me.chargeS, me.info.chargeSpeedS) = (0, charge);
            nature.BeginRound(me);
            return [me.chargeS, MathF.Round(1 / me.info.chargeSpeedS)];
        });

        void Follow(string name, float[] usual, Func<float[]> read)
        {
            for (Global.stageID = 1; Global.stageID <= LastStage; Global.stageID++)
            {
                float[] now = read();
                if (!now.SequenceEqual(usual)) facts.Add($"from stage {Global.stageID} on {name}", now);
                usual = now;
            }
            Global.stageID = 1;
        }
    }

    private static void AddLooks(Facts facts, MoveScript nature, string id)
    {
        var look = new Node("char" + id);
        look.Add(new Figure { Id = id });
        nature.Dress(look, id);
        foreach (SpriteSwap form in look.InChildren<SpriteSwap>()) facts.Add($"looks {form.sprite} at", form.hpRatio);
        if (look.Get<CharScaler>() is { } scaler) facts.Add("size on the doors", 100 * scaler.vsScale);
        if (look.Get<ZarurarPart>() != null) facts.Add("his picture", "fails");
        if (look.Find("petPlace") != null) facts.Add("has a", "pet");
        foreach (string skin in SpriteSheets.Fighters.Where(skin => CharInfo.BaseName(skin) == id))
            if (nature.VoiceOf(skin) is { } voice && voice != "char" + id) facts.Add($"{skin} sounds like", voice);
        if (nature.Lean != 0) facts.Add("leans back by", nature.Lean);
    }
}
