namespace Strovia.Game.fight;

/// <summary>How a fighter comes into being and how it is put back to its round start.</summary>
public partial class Player
{
    public override void init() => throw new NotImplementedException();
    public void loadObjVisual() => throw new NotImplementedException();
    public void Reset() => throw new NotImplementedException();

    public static void SetPlrList(int idx, Player p) => throw new NotImplementedException();
    public static Player GetMyPlayer() => throw new NotImplementedException();
    public static Player GetPVPPlayer(int teamID) => throw new NotImplementedException();
}
