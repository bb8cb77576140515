namespace Strovia.Game.stage;

/// <summary>Additions to the figures of some fighters: dents, a shirt that bursts, a pet.</summary>
internal static class FighterOverlays
{
    private const float HalfHealth = 0.5f, LowHealth = 0.25f;

    /// <summary>Where Scarlett's fish swims, relative to her picture.</summary>
    private static readonly Vec3 petPosition = new(-1.32f, 1.78f);

    public static void AddDents(Node visual)
    {
        AddDents(visual, "dents1", HalfHealth);
        AddDents(visual, "dents2", LowHealth);
    }

    private static void AddDents(Node visual, string form, float hpRatio) =>
        AddForm(visual, new SpriteSwap { sprite = form, hpRatio = hpRatio, soundName = "fxExplodeMetal", fxName = "fxDebris" });

    public static void AddForm(Node visual, SpriteSwap swap)
    {
        visual.Add(swap);
        visual.Part<Figure>().PreloadForms.Add(swap.sprite);
    }

    public static void AddPet(Node visual, string fighterID)
    {
        var petPlace = new Node("petPlace", visual) { LocalPosition = petPosition };
        new Node("pet", petPlace) { Active = false }.Add(new SpriteRenderer { Sprite = new("projectiles", "charScarlettPet"), FighterId = fighterID });
        petPlace.Add<ScarlettPet>();
        visual.Part<Figure>().PreloadForms.Add(ScarlettPet.FormWithoutPet);
    }
}
