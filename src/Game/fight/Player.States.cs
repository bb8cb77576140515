namespace Strovia.Game.fight;

/// <summary>What every fighter does in the states that all of them share.</summary>
public partial class Player
{
    public override void doState() => throw new NotImplementedException();
}
