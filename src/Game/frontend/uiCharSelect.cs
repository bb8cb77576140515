namespace Strovia.Game.frontend;

/// <summary>A choice of fighters that lies over the online lobby.</summary>
public sealed class uiCharSelect : Component
{
    /// <summary>The open one.</summary>
    public static uiCharSelect Instance;

    public override void OnStart() => Instance = this;

    public override void OnDestroy()
    {
        if (Instance == this) Instance = null;
    }

    public static void Destroy()
    {
        if (Exists(Instance)) World.Destroy(Instance.node);
    }

    public void btnBack()
    {
        Instantiate("uiTeamStart");
        World.Destroy(node);
    }

    // Its other buttons are there, but have no task.
    public void btnTeam() { }
    public void btnUpgrade() { }
    public void btnSkin() { }
    public void btnSort() { }
}
