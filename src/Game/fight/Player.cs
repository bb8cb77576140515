namespace Strovia.Game.fight;

public partial class Player : GameObj
{
    /// <summary>Child "shadow2" of the visual; while it is active the ordinary ground shadow is hidden</summary>
    public Node shadow2;
    /// <summary>The point on the ground below the fighter; it decides when he lands.</summary>
    public Vec3 shadowPos;
    /// <summary>The fighter's input state, a component on the same object</summary>
    public HolCtrl ctrl;
    /// <summary>Earliest game frame of the next steering report in asynchronous online play</summary>
    public int sendSteerFrame;
    /// <summary>Count of consecutive frames the fighter's body point lay inside solid geometry</summary>
    public int inWallFrame;
    /// <summary>The fighter slots, created empty by the class initialiser; slot 0 is the local human's fighter in story and arcade</summary>
    public static Player[] plrList = new Player[4];
}
