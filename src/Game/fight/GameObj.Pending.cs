namespace Strovia.Game.fight;

public partial class GameObj
{
    public virtual void doState() { }
    public virtual void doFrame() { }
    public virtual bool isGrounded() => false;
}
