namespace Strovia.Game.match;

/// <summary>A face that turns the player's fighter into another one.</summary>
public sealed class uiCharSmall : Component
{
    public void btnChar(string id)
    {
        Common.PlayForcedSound("sfxClick1");
        if (Player.plrList[0] is { } own && Exists(own)) setChar(own.objectID, id);
        uiCharSelect.Destroy();
    }

    /// <summary>Somebody else stands in the fighter's place, with the same opponents and the same hands.</summary>
    public static void setChar(string objID, string id)
    {
        if (!GameObj.objectMap.TryGetValue(objID, out GameObj? found) || found is not Player before) return;
        (Vec3 place, int team, int device) = (before.node.Position, before.teamID, before.ctrl.ctrlType);
        GameObj.doNukeSpawns(team);                         // whom he has called goes with him
        before.DestroyNow();
        Player now = uiFrameManager.NewFighter(id, team, objID, 0);
        now.node.Position = place;
        if (before == Player.plrList[0]) Player.SetPlrList(0, now);
        now.HandTo(device);
        now.init();
        if (team == 1) Global.teamListGame[1] = [id];
        uiFrameManager.DressAll();
        UIGame.UpdateDisplay();
    }
}
