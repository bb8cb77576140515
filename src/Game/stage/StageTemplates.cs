namespace Strovia.Game.stage;

/// <summary>Templates of the items that appear in the arenas during a match.</summary>
public static class StageTemplates
{
    private const int PickupKinds = 6, Order = -10;

    public static void Register()
    {
        Templates.Register(new Template("itemTV", BuildTV, Vec3.One, IsFightObject: true));
        for (int kind = 0; kind < PickupKinds; kind++)
        {
            string name = "pickup" + kind;
            Templates.Register(new Template(name, () => BuildPickup(name), Vec3.One, IsFightObject: true));
        }
    }

    private static Node BuildTV()
    {
        Node tv = NewItem("itemTV");
        new Node("hurtBox", tv).Add<HurtBox>();
        Node pieces = NewItem("itemTV.objDie");
        (pieces.Name, pieces.Active) = ("objDie", false);
        pieces.SetParent(tv, false);
        AddShadow(tv);
        tv.Add<ItemTV>();
        return tv;
    }

    private static Node BuildPickup(string name)
    {
        Node pickup = NewItem(name);
        AddShadow(pickup);
        pickup.Add<Pickup>();
        return pickup;
    }

    private static Node NewItem(string name)
    {
        var item = new Node(name);
        item.Add(new SpriteRenderer { Sprite = new("items", name), Order = Order });
        return item;
    }

    private static void AddShadow(Node item)
    {
        var shadow = new Node("shadow", item);
        shadow.Add(new SpriteRenderer { Sprite = new("fight", "shadow"), Order = Order });
        shadow.Add<HolShadow>();
    }
}
