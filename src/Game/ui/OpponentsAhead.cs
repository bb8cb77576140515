namespace Strovia.Game.ui;

/// <summary>
/// Has the opponents of the next story fight painted and their voices made, beside the arena that is made ready. Both wait for the open curtain, or
/// the player would wait behind it.
/// </summary>
public sealed class OpponentsAhead : Component
{
    /// <summary>Somebody else instead: the cast of a show.</summary>
    public string[] Cast = [];

    public override void OnStep()
    {
        if (Exists(uiFade.instance)) return;
        if (Cast.Length > 0) node.Part<Scenery>().Guests = Cast;
        else if (Global.isStory) PrepareOpponents();
        else return;
        Enabled = false;
    }

    private void PrepareOpponents()
    {
        string[] opponents = Global.currentStageInfo.enemyList;
        foreach (string id in opponents)
            if (Global.getCharInfo(id) is { } fighter) Services.Audio.Expect(fighter.soundName);
        node.Part<Scenery>().Guests = [.. opponents.Select(static id => Global.WornAfter(id, Global.teamListStory))];
    }
}
