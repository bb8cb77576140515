namespace Strovia.Game.fight;

// Names that the move scripts call. The whole file goes as soon as the fighter brings his own.
public partial class Player
{
    /// <summary>The point on the ground below him; it decides when he lands.</summary>
    public Vec3 shadowPos;

    public void onAnimComplete() => throw new NotImplementedException();
    public void onAnimCut() => throw new NotImplementedException();
    public bool isGrounded() => throw new NotImplementedException();
    public bool isGrounded(float offsetY) => throw new NotImplementedException();
    public float getCrouchBoxHeight() => throw new NotImplementedException();
    public void setVel(float x, float y) => throw new NotImplementedException();
    public void setVelX(float x) => throw new NotImplementedException();
    public void setVelY(float val) => throw new NotImplementedException();
    public void doMove() => throw new NotImplementedException();
    public void doMove(Vec3 v) => throw new NotImplementedException();
    public void doAutoFace() => throw new NotImplementedException();
    public bool canDrop() => throw new NotImplementedException();
    public void deductVictim(float val) => throw new NotImplementedException();
    public void punchVictim(float val) => throw new NotImplementedException();
    public void releaseVictim() => throw new NotImplementedException();
}
