namespace Strovia.Game.fight;

/// <summary>Brings back who takes part in a moment that a jump in time leads to, and is gone by now. His values are set afterwards.</summary>
internal static class Returning
{
    /// <summary>The things of an arena stay as long as it does.</summary>
    public static bool ComesAndGoes(GameObj obj) => obj is Player or Weapon or Pickup or ItemTV;

    /// <param name="name">"char" and the fighter's id.</param>
    public static Player Fighter(string name, string identity, int team, bool isAI, int ctrlType)
    {
        Node node = Instantiate("charBase", Global.RootRoom())!;
        node.Name = name;
        var fighter = node.Part<Player>();
        (fighter.objectID, fighter.teamID) = (identity, team);
        if (isAI) fighter.HandToComputer();
        else fighter.HandTo(ctrlType);
        fighter.init();
        return fighter;
    }

    public static GameObj Thing(string template, string identity, int team, GameObj? owner)
    {
        GameObj thing = Instantiate(template, Global.RootRoom())!.Part<GameObj>();
        (thing.objectID, thing.teamID, thing.targetObj) = (identity, team, owner);
        thing.stateFrame = 1;                               // neither new
        if (thing is Weapon shot) shot.walkSpeed = 1;       // nor choosing its speed: it draws nothing
        thing.init();
        thing.objectID = identity;                          // television sets and what is in them name themselves
        return thing;
    }
}
