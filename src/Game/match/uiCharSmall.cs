namespace Strovia.Game.match;

/// <summary>A portrait that replaces the player's fighter with another one.</summary>
public sealed class uiCharSmall : Component
{
    public void btnChar(string id)
    {
        Common.PlayForcedSound("sfxClick1");
        if (Player.plrList[0] is { } own && Exists(own)) setChar(own.objectID, id);
        uiCharSelect.Destroy();
    }

    /// <summary>Replaces a fighter. The new one has the same place, team and input device.</summary>
    public static void setChar(string objID, string id)
    {
        if (!GameObj.objectMap.TryGetValue(objID, out GameObj? found) || found is not Player old) return;
        (Vec3 place, int team, int device) = (old.node.Position, old.teamID, old.ctrl.ctrlType);
        GameObj.doNukeSpawns(team);                         // creatures that the old one has called
        old.DestroyNow();
        Player replacement = uiFrameManager.NewFighter(id, team, objID, 0);
        replacement.node.Position = place;
        if (old == Player.plrList[0]) Player.SetPlrList(0, replacement);
        replacement.SetController(device);
        replacement.init();
        if (team == 1) Global.teamListGame[1] = [id];
        uiFrameManager.UpdateSkins();
        UIGame.UpdateDisplay();
    }
}
