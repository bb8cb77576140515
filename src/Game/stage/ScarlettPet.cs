namespace Strovia.Game.stage;

/// <summary>Scarlett's goldfish. In a fight it follows a place at her side, with some delay; elsewhere it stays exactly there.</summary>
public sealed class ScarlettPet : Component
{
    /// <summary>Form of her figure without the fish, which is then a picture of its own.</summary>
    public const string FormWithoutPet = "alone";
    private const float Easing = 0.2f, WaveHeight = 0.2f, WaveSpeed = 0.1f;

    /// <summary>Her picture, to which the place belongs.</summary>
    private Node visual = null!;
    private Node? pet;
    private GameObj? objParent;

    public override void OnStart()
    {
        visual = node.Parent!;
        pet = node.Find("pet");
        objParent = GameObj.fighterList.Find(f => f.objVisual == visual);
        if (!Exists(objParent) || !Exists(pet)) return;
        visual.Part<Figure>().Form = FormWithoutPet;
        pet.SetParent(visual.Parent);
        pet.Active = true;
    }

    public override void OnEnable()
    {
        if (Exists(objParent) && Exists(pet)) pet.Active = true;
    }

    public override void OnDisable()
    {
        if (Exists(objParent) && Exists(pet)) pet.Active = false;
    }

    public override void OnDestroy()
    {
        if (Exists(objParent)) Destroy(pet);
    }

    public override void OnStep()
    {
        if (!Exists(objParent) || !Exists(pet)) return;
        Vec3 targetPos = node.Position + new Vec3(0, WaveHeight * DeterministicMath.Sin(WaveSpeed * Global.gameFrame));
        if (objParent.state != GameObj.ST_SUPER) pet.Position += (targetPos - pet.Position) * Easing;
        pet.LocalScale = visual.LocalScale;
        // Hidden while her own picture shows her striking with the fish.
        pet.Active = !visual.Part<Figure>().IsStrikingFromAfar;
    }

    /// <summary>Moves the fish to her side without delay.</summary>
    public void SnapToPlace()
    {
        if (!Exists(objParent) || !Exists(pet)) return;
        pet.Position = node.Position;
        pet.LocalScale = visual.LocalScale;
    }
}
