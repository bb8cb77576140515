namespace Strovia.Game.stage;

/// <summary>What some fighters have besides their figure: dents, a shirt that bursts, a pet, a picture that fails.</summary>
internal static class FighterOverlays
{
    private const float HalfHurt = 0.5f, BadlyHurt = 0.25f;

    /// <summary>Where the fish swims, in the units of her look.</summary>
    private static readonly Vec3 fishPlace = new(-1.32f, 1.78f);

    /// <param name="id">Fighter with his skin.</param>
    public static void Add(Node look, string id)
    {
        switch (id.Split('_')[0])
        {
            case "April" or "Autumn" or "Rusty" or "A5":
                AddDents(look, "dents1", HalfHurt);
                AddDents(look, "dents2", BadlyHurt);
                break;
            case "McDoogle": AddForm(look, new SpriteSwap { sprite = "grown" }); break;
            case "Zarurar" or "VediVazar": look.Add<ZarurarPart>(); break;
            case "Scarlett": AddFish(look, id); break;
            case "Duduzo": look.Add(new CharScaler { vsScale = 0.56f }); break;         // his team mates want to be seen, too
        }
    }

    private static void AddDents(Node look, string form, float share) =>
        AddForm(look, new SpriteSwap { sprite = form, hpRatio = share, soundName = "fxExplodeMetal", fxName = "fxDebris" });

    private static void AddForm(Node look, SpriteSwap swap)
    {
        look.Add(swap);
        look.Part<Figure>().LaterForms.Add(swap.sprite);
    }

    private static void AddFish(Node look, string id)
    {
        var place = new Node("petPlace", look) { LocalPosition = fishPlace };
        new Node("pet", place) { Active = false }.Add(new SpriteRenderer { Sprite = new("projectiles", "charScarlettPet"), Owner = id });
        place.Add<ScarlettPet>();
        look.Part<Figure>().LaterForms.Add(ScarlettPet.Form);
    }
}
