namespace Strovia.Game.fight;

/// <summary>Holding, punching and throwing a victim.</summary>
public partial class Player
{
    public void punchVictim(float val) => throw new NotImplementedException();
    public void deductVictim(float val) => throw new NotImplementedException();
    public void releaseVictim() => throw new NotImplementedException();
    public void releaseVictimLand() => throw new NotImplementedException();
    public void doGrabDummy() => throw new NotImplementedException();
}
