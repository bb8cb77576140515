namespace Strovia.Game.fight;

/// <summary>A fighter's part of one game frame.</summary>
public partial class Player
{
    public override void doFrame() => throw new NotImplementedException();

    /// <summary>A move has ended.</summary>
    public void onAnimComplete() => throw new NotImplementedException();
    /// <summary>A move may be cut short here.</summary>
    public void onAnimCut() => throw new NotImplementedException();
    public void onDieEnd() => setState(ST_DIEEND);
}
