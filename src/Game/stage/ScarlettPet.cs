namespace Strovia.Game.stage;

/// <summary>The place at Scarlett's side to which her goldfish swims. In a fight it follows her; elsewhere she carries it.</summary>
public sealed class ScarlettPet : Component
{
    /// <summary>She herself while her fish swims beside her.</summary>
    public const string Form = "alone";
    private const float Haste = 0.2f, Wave = 0.2f, WaveSpeed = 0.1f;

    /// <summary>Her picture, on which it hangs.</summary>
    private Node look = null!;
    private Node? pet;
    private GameObj? objParent;

    public override void OnStart()
    {
        look = node.Parent!;
        pet = node.Find("pet");
        objParent = GameObj.fighterList.Find(f => f.objVisual == look);
        if (!Exists(objParent) || !Exists(pet)) return;
        look.Part<Figure>().Form = Form;
        pet.SetParent(look.Parent);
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
        Vec3 goal = node.Position + new Vec3(0, Wave * FixedMath.Sin(WaveSpeed * Global.gameFrame));
        if (objParent.state != GameObj.ST_SUPER) pet.Position += (goal - pet.Position) * Haste;
        pet.LocalScale = look.LocalScale;
        // It can't strike and swim beside her.
        pet.Active = !look.Part<Figure>().IsReaching;
    }

    /// <summary>At once to her side.</summary>
    public void Hold()
    {
        if (!Exists(objParent) || !Exists(pet)) return;
        pet.Position = node.Position;
        pet.LocalScale = look.LocalScale;
    }
}
