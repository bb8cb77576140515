namespace Strovia.Game.stage;

/// <summary>
/// Everything that moves put into a fight: balls, blasts, traps, allies who strike once, marks that stick to a fighter. What it is
/// stands in its state, one of the numbers below; its owner is the <see cref="GameObj.targetObj"/>.
/// </summary>
public partial class Weapon : GameObj
{
    /// <summary>Loses a point of health when it meets another projectile.</summary>
    public bool hasBallHit;
    /// <summary>Loses a point of health with each hit that it lands, and can be swept away by a clash nearby.</summary>
    public bool hasBallHurt;
    /// <summary>World units a frame. Above 0 before it is set up, it stays as it is.</summary>
    public float walkSpeed;

    public float getBallSpeed(float slow, float fast) => throw new NotImplementedException();
    public void setBallSpeed(float slow, float fast, float lifeScale) => throw new NotImplementedException();
    public void doMove() => throw new NotImplementedException();
    public void clearfireballs(float radius) => throw new NotImplementedException();
    public void remove() => throw new NotImplementedException();
}
