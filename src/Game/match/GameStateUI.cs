namespace Strovia.Game.match;

/// <summary>A big banner over the fight. The game clock sets its pose, so that it looks the same after a rollback.</summary>
public partial class GameStateUI : Component
{
    private const int KnockOutDelay = 60;

    /// <summary>Game frame on which the banner is at its start.</summary>
    public int spawnFrame;
    public float maxFrame;
    public string animName = "";
    public Animator? anim;

    /// <summary>Shows the banner if it is due and not there yet. The match calls this in every frame.</summary>
    public static void spawn(string prefabName, string animName, float maxFrame, Node? tParent)
    {
        if (!Exists(tParent) || tParent.Find(prefabName) != null || !Templates.Has(prefabName)) return;
        bool isReady = prefabName == "readyFight" || prefabName.StartsWith("arcadeRound", StringComparison.Ordinal);
        bool isKnockOut = prefabName is "uiKO" or "uiSuperKO";
        if (isReady ? uiFrameManager.state != uiFrameManager.ST_READY
            : !isKnockOut || uiFrameManager.state != uiFrameManager.ST_KO || uiFrameManager.stateFrame < KnockOutDelay) return;
        int startFrame = isReady ? 1 : KnockOutDelay - 1;
        if (uiFrameManager.stateFrame - startFrame > maxFrame) return;

        if (Instantiate(prefabName, tParent, tParent.Position) is not { } node) return;
        GameStateUI banner = node.Get<GameStateUI>() ?? node.Add<GameStateUI>();
        banner.maxFrame = maxFrame;
        banner.animName = animName;
        banner.anim = node.Get<Animator>();
        banner.spawnFrame = Global.gameFrame - uiFrameManager.stateFrame + startFrame;
    }

    public override void OnStep()
    {
        float ageFrames = Global.gameFrame - spawnFrame;
        if (Exists(anim) && ageFrames >= 0) anim.Play(animName, 0, Math.Min(ageFrames / maxFrame, 1));
        if (ageFrames < 0 || ageFrames > maxFrame || uiFrameManager.state == uiFrameManager.ST_CHALLENGER) Destroy(node);
    }
}
