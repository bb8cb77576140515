namespace Strovia.Game.frontend;

/// <summary>Turns somebody who fights already into another fighter.</summary>
public sealed class uiCharSmall : Component
{
    public static void setChar(string objID, string id)
    {
        if (!GameObj.objectMap.TryGetValue(objID, out GameObj changed)) return;
        World.DestroyNow(changed.objVisual);
        changed.node.Name = "char" + id;
        changed.isInit = false;
        changed.init();
    }

    public void btnChar(string id) { }
}
