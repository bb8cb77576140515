namespace Strovia.Game.ui;

/// <summary>The one way from a screen to the next: a curtain closes, the screens change places behind it, the curtain opens.</summary>
public sealed class uiFade : Component
{
    /// <summary>By this step the curtain covers everything.</summary>
    private const int SwapStep = 20;
    private const float StepRatio = 0.02f, Open = 0.5f;

    /// <summary>The running transition, or none.</summary>
    public static uiFade instance;

    // What the running transition will do behind the curtain.
    public static string sPrefab, sStagePrefab;
    public static Node objDestroy, objDestroy2;
    public static Canvas canvasHide, canvasShow;

    public int stateFrame;
    public float animRatio;

    /// <summary>Nothing of what lies behind can be seen, or the new screen is there already.</summary>
    public bool IsClosed => stateFrame >= SwapStep;

    /// <summary>What lies behind comes into view.</summary>
    public bool IsOpening => animRatio > Open;

    /// <summary>
    /// Loads screen <paramref name="s"/> and takes <paramref name="objDstry"/> away. False when the transition can't start: then nothing
    /// happens.
    /// </summary>
    public static bool fadeAndLoad(string s, Node objDstry) => fadeAndLoad(s, null, objDstry, null, null, null);

    /// <summary>
    /// Behind the curtain the arena <paramref name="s2"/> and the screen <paramref name="s"/> are made, the canvases switched and
    /// the two objects destroyed. False when another transition still runs or there is no such screen: the caller stays as it is.
    /// </summary>
    public static bool fadeAndLoad(string s, string s2, Node objDstry, Node objDstry2, Canvas canvHide, Canvas canvShow)
    {
        if (Exists(instance))
        {
            Services.Log.Line("uiFade block overlap!");
            return false;
        }
        if (IsMissing(s) || IsMissing(s2)) return false;
        (sPrefab, sStagePrefab, objDestroy, objDestroy2, canvasHide, canvasShow) = (s, s2, objDstry, objDstry2, canvHide, canvShow);
        instance = Instantiate("uiFade").Get<uiFade>();
        return true;
    }

    /// <summary>Only opens the curtain. A running transition keeps its task and opens from the middle again.</summary>
    public static void fadeIn()
    {
        if (!Exists(instance))
        {
            Forget();
            instance = Instantiate("uiFade").Get<uiFade>();
            instance.stateFrame = SwapStep;
            instance.animRatio = Open;
        }
        else if (instance.stateFrame >= SwapStep) instance.animRatio = Math.Min(instance.animRatio, Open);
        instance.Pose();
    }

    public override void OnStep()
    {
        stateFrame++;
        animRatio += StepRatio;
        if (stateFrame == SwapStep) Swap();
        if (animRatio >= 1)
        {
            animRatio = 1;
            Destroy(node);
        }
        Pose();
    }

    private void Pose()
    {
        if (Get<Animator>() is { } animator) (animator.Clip, animator.Time, animator.Speed) = ("anim", animRatio, 0);
    }

    private static void Swap()
    {
        if (!string.IsNullOrEmpty(sStagePrefab)) Global.rootRoom = Instantiate(sStagePrefab);
        if (!string.IsNullOrEmpty(sPrefab)) Instantiate(sPrefab);
        if (Exists(canvasHide)) canvasHide.Enabled = false;
        if (Exists(canvasShow)) canvasShow.Enabled = true;
        Destroy(objDestroy);
        Destroy(objDestroy2);
        Forget();
    }

    private static void Forget() =>
        (sPrefab, sStagePrefab, objDestroy, objDestroy2, canvasHide, canvasShow) = (null, null, null, null, null, null);

    private static bool IsMissing(string template)
    {
        if (string.IsNullOrEmpty(template) || Templates.Has(template)) return false;
        Services.Log.Error($"uiFade: there is no template {template}");
        uiPopup.ShowPopupMini(Kit.Say("notYet"));
        return true;
    }
}
