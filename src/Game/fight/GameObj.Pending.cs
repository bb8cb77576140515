namespace Strovia.Game.fight;

public partial class GameObj
{
    public virtual void doState() { }
    public virtual void doFrame() { }
    public virtual void init() { }
    public virtual bool isGrounded() => false;
    public void setState(int newState) => throw new NotImplementedException();
}
