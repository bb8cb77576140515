namespace Strovia.Game.ui;

/// <summary>
/// The transition to another screen: a curtain closes, the screens are exchanged behind it, the curtain opens. There is no other way.
/// </summary>
public sealed class uiFade : Component
{
    /// <summary>By this step the curtain covers everything.</summary>
    public const int SwapStep = 20;
    /// <summary>The most steps that the curtain waits for an arena that is still being painted.</summary>
    private const int LongestWait = 75;
    private const float StepRatio = 0.02f, Open = 0.5f, LongestFrame = .1f;
    /// <summary>Share of the animation from which the new screen takes clicks, since the player sees enough of it.</summary>
    private const float Clickable = .65f;

    /// <summary>What is done behind the closed curtain.</summary>
    private sealed record Change(string? Screen, string? Stage, Node? Ends, Node? EndsToo, Canvas? Hides, Canvas? Shows);

    /// <summary>The running transition, or none.</summary>
    public static uiFade? instance;

    /// <summary>The screen that the running transition opens.</summary>
    public static string? sPrefab => Exists(instance) ? instance.change?.Screen : null;

    private Change? change;
    /// <summary>Transitions that were requested while this one ran.</summary>
    private Queue<Change> next = new();

    private int waited;
    private float stillSeconds;

    public int stateFrame;
    public float animRatio;

    /// <summary>The curtain has closed, and the screens have been exchanged.</summary>
    public bool IsClosed => stateFrame >= SwapStep;

    /// <summary>The new screen comes into view.</summary>
    public bool IsOpening => animRatio > Open;

    /// <summary>The running transition will close or hide this screen.</summary>
    public static bool WillEnd(Node screen) => Exists(instance) && instance.change is { } change && !instance.IsClosed
        && (change.Ends == screen || change.EndsToo == screen || change.Hides?.node.Root == screen);

    /// <summary>
    /// Opens screen <paramref name="s"/> and destroys <paramref name="objDstry"/>. False when the transition can't start: then nothing happens.
    /// </summary>
    public static bool fadeAndLoad(string? s, Node? objDstry) => fadeAndLoad(s, null, objDstry, null, null, null);

    /// <summary>
    /// Behind the curtain the arena <paramref name="s2"/> and the screen <paramref name="s"/> are created, the canvases switched and the two objects
    /// destroyed. While another transition runs, this one waits for its end. False, and no change, if there is no such screen, the requesting one is
    /// gone, or a pending transition already does the same or closes it.
    /// </summary>
    public static bool fadeAndLoad(string? s, string? s2, Node? objDstry, Node? objDstry2, Canvas? canvHide, Canvas? canvShow)
    {
        if (IsMissing(s) || IsMissing(s2) || objDstry is { Destroyed: true }) return false;
        Change asked = new(s, s2, objDstry, objDstry2, canvHide, canvShow);
        if (Running is not { } running) Begin(asked);
        else if (running.Comprises(asked))
        {
            Services.Log.Line("uiFade block overlap!");
            return false;
        }
        else running.next.Enqueue(asked);
        return true;
    }

    /// <summary>Null when the curtain is fully open: its node exists until the end of the step, but takes no more requests.</summary>
    private static uiFade? Running => Exists(instance) && instance.animRatio < 1 ? instance : null;

    private static uiFade Begin(Change? asked)
    {
        instance = ScreenTemplates.Make<uiFade>();
        instance.change = asked;
        return instance;
    }

    /// <summary>A pending transition already does this, as after a double press.</summary>
    private bool Comprises(Change asked) =>
        next.Append(change).Any(other => other != null && (asked.Ends != null ? asked.Ends == other.Ends : asked.Screen == other.Screen));

    /// <summary>Closes and opens the curtain without changing screens. The caller makes its change at step <see cref="SwapStep"/>.</summary>
    public static void fadeOut()
    {
        if (Running == null) Begin(null);
    }

    /// <summary>Only opens the curtain. A running transition keeps its task and opens from the middle again.</summary>
    public static void fadeIn()
    {
        uiFade? fade = Running;
        if (fade == null)
        {
            fade = Begin(null);
            (fade.stateFrame, fade.animRatio) = (SwapStep, Open);
        }
        else if (fade.stateFrame >= SwapStep) fade.animRatio = Math.Min(fade.animRatio, Open);
        fade.Pose();
    }

    /// <summary>Cancels the transitions that other screens have requested, because the player is taken to this one.</summary>
    internal static void Withdraw(Node called)
    {
        if (!Exists(instance)) return;
        if (instance.change?.Ends != called) instance.change = null;
        instance.next = new(instance.next.Where(asked => asked.Ends == called));
    }

    /// <summary>While a fight is paused there are no steps, so the transition runs by real time.</summary>
    public override void OnFrame()
    {
        if (TimeScale > 0) return;
        for (stillSeconds += Math.Min(FrameSeconds, LongestFrame); stillSeconds >= StepSeconds && animRatio < 1; stillSeconds -= StepSeconds) OnStep();
    }

    public override void OnStep()
    {
        if (stateFrame >= SwapStep && !IsOpening && IsSetMissing && waited++ < LongestWait) return;
        stateFrame++;
        animRatio += StepRatio;
        if (stateFrame == SwapStep) Swap();
        if (animRatio >= 1 && !GoOn())
        {
            animRatio = 1;
            Destroy(node);
        }
        Pose();
    }

    private static bool IsSetMissing => Drawable.Shown.Any(static thing => thing is Scenery { IsMissing: true, Order: >= 0 });

    /// <summary>Begins the next requested transition, unless the screen that requested it is gone.</summary>
    private bool GoOn()
    {
        while (next.TryDequeue(out change))
        {
            if (change.Ends is { Destroyed: true }) continue;
            (stateFrame, animRatio, waited) = (0, 0, 0);
            return true;
        }
        return false;
    }

    private void Pose()
    {
        if (Get<Animator>() is { } animator) (animator.Clip, animator.Time, animator.Speed) = ("anim", animRatio, 0);
        Get<Canvas>()?.TakesAllInput = animRatio < Clickable;
    }

    private void Swap()
    {
        if (change is not { } now) return;
        change = null;
        string focus = Exists(now.Ends) ? Trail.FocusOn(now.Ends) : "";
        if (!string.IsNullOrEmpty(now.Stage)) Instantiate(now.Stage);
        Node? opened = string.IsNullOrEmpty(now.Screen) ? null : Instantiate(now.Screen);
        if (Exists(now.Hides)) now.Hides.Enabled = false;
        if (Exists(now.Shows)) now.Shows.Enabled = true;
        Destroy(now.Ends);
        Destroy(now.EndsToo);
        if (opened != null && Exists(now.Ends)) Trail.Go(now.Ends, focus, opened);
        if (opened != null) GameScreen.EndOthers(opened);
    }

    private static bool IsMissing(string? template)
    {
        if (string.IsNullOrEmpty(template) || Templates.Has(template)) return false;
        Services.Log.Error($"uiFade: there is no template {template}");
        uiPopup.ShowPopupMini(Kit.Say("notYet"));
        return true;
    }
}
