namespace Strovia.Game.fight;

/// <summary>From held and pressed buttons to moves.</summary>
public partial class Player
{
    public bool doNeutralControls() => throw new NotImplementedException();
    public void doCancelControls() => throw new NotImplementedException();
    public void doAutoFace() => throw new NotImplementedException();
    public bool canDrop() => throw new NotImplementedException();
    public void doExtraState() => throw new NotImplementedException();
}
