namespace Strovia.Game.stage;

/// <summary>Templates of all projectiles, each with its boxes and its picture, and of the bursts that they leave behind.</summary>
public static class WeaponTemplates
{
    /// <summary>Pictures and boxes are in the units of a fighter's body.</summary>
    private const float BodyUnit = 0.65f;
    private const int DrawOrder = 20;

    public static void Register()
    {
        foreach (WeaponInfo record in WeaponInfo.All)
        {
            Templates.Register(new Template(record.name, () => BuildWeapon(record), new(BodyUnit, BodyUnit, BodyUnit), IsFightObject: true));
            if (record.burstEffect is { } burst) Templates.Register(record.name + ".burst", () => BuildBurst(record, burst));
        }
    }

    private static Node BuildWeapon(WeaponInfo record)
    {
        Node shot = CreateScaledNode(record.name);
        shot.Add<Weapon>();
        shot.Add<Animator>();
        float[] boxRect = record.boxRect;
        new Node("hitBox", shot).Add(new HitBox { x = boxRect[0], y = boxRect[1], w = boxRect[2], h = boxRect[3] });
        new Node("hitBox2", shot).Add<HitBox>();
        new Node("hurtBox", shot).Add(new HurtBox { x = boxRect[0], y = boxRect[1], w = boxRect[2], h = boxRect[3] });
        switch (record.kind)
        {
            case Weapon.saltBall:                           // its picture spins around its centre, while its boxes stay upright
                var spinCentre = new Node("sprite0", shot) { LocalPosition = new(boxRect[0], boxRect[1]) };
                AddPicture(new Node("sprite", spinCentre) { LocalPosition = new(-boxRect[0], -boxRect[1]) }, record.name, DrawOrder);
                break;
            case Weapon.shield:
                AddPicture(shot, record.name, DrawOrder);
                AddPicture(new Node("sprite2", shot), "shield.sprite2", DrawOrder);
                break;
            default:
                AddPicture(shot, record.name, DrawOrder);
                if (record.rearSprite != null)
                    AddPicture(new Node("sprite2", shot) { Active = false, LocalScale = new(record.scale, record.scale, 1) }, record.rearSprite, DrawOrder - 1);
                break;
        }
        return shot;
    }

    private static Node CreateScaledNode(string name) => new(name) { LocalScale = new(BodyUnit, BodyUnit, BodyUnit) };

    private static void AddPicture(Node node, string name, int order) => node.Add(new SpriteRenderer { Sprite = new("projectiles", name), Order = order });

    /// <summary>One of the common bursts in this projectile's colours.</summary>
    private static Node BuildBurst(WeaponInfo record, string burstSprite)
    {
        Node burst = Templates.Find(burstSprite.Split(':')[0])!.Build();
        SpriteRenderer picture = burst.Part<SpriteRenderer>();
        (picture.Sprite, picture.FighterId) = (new("effects", burstSprite), record.fighterID);
        return burst;
    }
}
