namespace Strovia.Game.fight;

/// <summary>
/// A fighter. He stands in the scene as two nodes side by side: this one, which fights, with its boxes; and his visual, which only
/// shows what the fight has decided.
/// </summary>
public partial class Player : GameObj
{
    public static Player?[] plrList => GameObj.Field.plrList;

    /// <summary>His record, which he has from his first frame on.</summary>
    public new CharInfo info
    {
        get => base.info!;
        set => base.info = value;
    }

    // His template has both of them, and his voice is known when he is set up.
    public HolCtrl ctrl = null!;
    public FighterSounds sounds = FighterSounds.None;
    /// <summary>The camera keeps him in the picture while this is enabled.</summary>
    public CameraTarget cameraTarget = null!;
    /// <summary>Risen as the shadow of another: he fights, but takes no bow.</summary>
    public bool isShadow;
    /// <summary>The point on the ground below him; it decides when he lands.</summary>
    public Vec3 shadowPos;
    /// <summary>Game frame from which his steering may be reported again in asynchronous play.</summary>
    public int sendSteerFrame;
    /// <summary>For how many frames in a row he has been inside solid ground.</summary>
    public int inWallFrame;
    /// <summary>How far his grab clip was when its marks were last asked.</summary>
    public float grabTime;

    /// <summary>Whoever moves, throws, pulls or calls him, and wherever to: he stays between the side walls.</summary>
    public override Vec3 Place
    {
        set => base.Place = StageGeometry.Current.BetweenWalls(value);
    }

    private void Upright() => node.Euler = default;

    internal override void Keep(FightImage image)
    {
        base.Keep(image);
        image.Value(ref isShadow).Value(ref shadowPos).Value(ref inWallFrame).Value(ref grabTime);
        image.Value(ref info.evadePercent).Value(ref info.chargeSpeedS);
        bool isFramed = cameraTarget.Enabled;
        image.Value(ref isFramed);
        cameraTarget.Enabled = isFramed;
        ctrl.Keep(image);
    }
}
