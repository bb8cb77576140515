namespace Strovia.Game.fight;

/// <summary>Moving over the ground, through the air and against walls.</summary>
public partial class Player
{
    public void doMove() => throw new NotImplementedException();
    public void doMove(Vec3 v) => throw new NotImplementedException();
    public override bool isGrounded() => throw new NotImplementedException();
    public bool isGrounded(float offsetY) => throw new NotImplementedException();
    public void snapGround() => throw new NotImplementedException();
    public void initJumpOn() => throw new NotImplementedException();
    public void setVel(float x, float y) => throw new NotImplementedException();
    public void setVelX(float x) => throw new NotImplementedException();
    public void setVelY(float y) => throw new NotImplementedException();
    public void flipX() { }
}
