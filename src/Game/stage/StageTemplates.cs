namespace Strovia.Game.stage;

/// <summary>Templates of the items that appear in the arenas during a match.</summary>
public static class StageTemplates
{
    private const int PickupKindCount = 6, DrawOrder = -10;

    public static void Register()
    {
        Templates.Register(new Template("itemTV", BuildTV, Vec3.One, IsFightObject: true));
        for (int kind = 0; kind < PickupKindCount; kind++)
        {
            string name = "pickup" + kind;
            Templates.Register(new Template(name, () => BuildPickup(name), Vec3.One, IsFightObject: true));
        }
    }

    private static Node BuildTV()
    {
        Node tv = CreateItem("itemTV");
        new Node("hurtBox", tv).Add<HurtBox>();
        Node pieces = CreateItem("itemTV.objDie");
        (pieces.Name, pieces.Active) = ("objDie", false);
        pieces.SetParent(tv, false);
        AddShadow(tv);
        tv.Add<ItemTV>();
        return tv;
    }

    private static Node BuildPickup(string name)
    {
        Node pickup = CreateItem(name);
        AddShadow(pickup);
        pickup.Add<Pickup>();
        return pickup;
    }

    private static Node CreateItem(string name)
    {
        var item = new Node(name);
        item.Add(new SpriteRenderer { Sprite = new("items", name), Order = DrawOrder });
        return item;
    }

    private static void AddShadow(Node item)
    {
        var shadow = new Node("shadow", item);
        shadow.Add(new SpriteRenderer { Sprite = new("fight", "shadow"), Order = DrawOrder });
        shadow.Add<HolShadow>();
    }
}
