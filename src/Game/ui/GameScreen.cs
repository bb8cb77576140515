namespace Strovia.Game.ui;

/// <summary>
/// What all screens share. <see cref="Kit.Screen"/> gives each its <see cref="Layer"/>; whatever is on top takes the keys, the gamepads
/// and the pointer, and gives them back to where they were.
/// </summary>
public abstract class GameScreen : Component
{
    /// <summary>The screen of a kind that was opened last, or null.</summary>
    protected static T? Open<T>() where T : GameScreen
    {
        for (int i = Roots.Count - 1; i >= 0; i--)
            if (Roots[i].Get<T>() is { } screen) return screen;
        return null;
    }

    /// <summary>It is kept, hidden, while the player is on screens that lead back to it.</summary>
    protected virtual bool WaitsBehind => false;

    /// <summary>It has begun the fight that lies under it, and goes by itself.</summary>
    protected virtual bool HoldsFight => false;

    /// <summary>The player is called to a fight, and sees no more of this screen.</summary>
    protected virtual void OnCalledAway() { }

    /// <summary>Another of its kind is open already, and this one goes at once.</summary>
    protected virtual bool GivesWay => false;

    /// <summary>Fighters are steered here, as long as nothing lies over it.</summary>
    public virtual bool IsFight => false;

    /// <summary>The window is being closed. What the player would lose by it, in words; null for nothing.</summary>
    public virtual string? OnClosing() => null;

    /// <summary>The keys do something else here now than moving the selection.</summary>
    public virtual bool TakesKeys => IsFight;

    /// <summary>
    /// The control that leads on to the next fight. Whenever the screen comes to light the selection stands there, whatever the player has looked
    /// at meanwhile: whoever presses on, plays on. Null for screens beside the road, where he finds it as he left it.
    /// </summary>
    internal virtual Node? Onward => null;

    /// <summary>Keys or a gamepad have led the selection to one of its controls.</summary>
    internal virtual void OnSelected(Node control) { }

    /// <summary>The screen that all keys go to; null when a panel or a popup has them.</summary>
    internal static GameScreen? OnTop
    {
        get
        {
            for (int i = 0; i < Roots.Count; i++)
                if (Modal.IsTop(Roots[i])) return Roots[i].Get<GameScreen>();
            return null;
        }
    }

    /// <summary>A control or group by its path. The screen is built with it.</summary>
    protected Node Part(string path) => Area.Part(path);

    /// <summary>What the control or group at a path carries. The screen is built with it.</summary>
    protected T Part<T>(string path) where T : class => Area.Part<T>(path);

    /// <summary>What holds all controls.</summary>
    protected virtual Node Area => node.Part("Canvas/iPhoneXScaling");

    /// <summary>An arena takes a moment to paint, and its music to be made. Both begin now, and aren't noticed here.</summary>
    internal void PrepareArena(int arena)
    {
        Common.PrepareMusic(Common.MusicOf(arena));
        if (node.Find("preview") is { } other) DestroyNow(other);
        Node preview = new("preview", node);
        preview.Add(new Scenery { Arena = arena, Order = -1 });
        preview.Add<OpponentsAhead>();
    }

    protected bool IsArenaMissing => node.Find("preview")?.Get<Scenery>() is { IsMissing: true };

    /// <summary>Engine step from which the next press counts.</summary>
    protected int blockBtnFrame;

    /// <summary>False when the last press was less than so many steps ago: impatient players press twice.</summary>
    protected bool MayPress(int steps)
    {
        if (Common.frameCount < blockBtnFrame && TimeScale > 0) return false;      // there are no steps while a fight stands still
        blockBtnFrame = Common.frameCount + steps;
        return true;
    }

    /// <summary>Goes to another screen, which takes the place of this one. False when it doesn't: then all stays as it is.</summary>
    protected bool Leave(string to)
    {
        Common.PlaySound("sfxClick1");
        return uiFade.fadeAndLoad(to, node);
    }

    /// <summary>Goes back to where the player came from, or to what lies below.</summary>
    protected bool GoBack(string? to = null)
    {
        Common.PlaySound("sfxBack1");
        return Return(to);
    }

    /// <summary>
    /// Takes every way back: to the screen from which the player came, which may wait hidden, or to what lies below this one. Where there is neither,
    /// it leads to the title.
    /// </summary>
    protected bool Return(string? to)
    {
        if (to != null && FindRoot(to)?.Get<GameScreen>() is { WaitsBehind: true } hidden)
            return uiFade.fadeAndLoad(null, null, node, null, null, hidden.Get<Canvas>());
        return uiFade.fadeAndLoad(Templates.Has(to) ? to : LiesOverAnother ? null : "uiTitle", node);
    }

    /// <summary>Opens something over this screen, which waits.</summary>
    protected static bool Cover(string with)
    {
        Common.PlaySound("sfxClick1");
        return uiFade.fadeAndLoad(with, null);
    }

    /// <summary>Closing it is enough to be somewhere.</summary>
    private bool LiesOverAnother
    {
        get
        {
            foreach (Node other in Roots)
                if (other != node && other.Get<GameScreen>() is { WaitsBehind: false }) return true;
            return false;
        }
    }

    /// <summary>A whole screen has opened: the player can't be on another one too.</summary>
    internal static void EndOthers(Node opened)
    {
        if (opened.Get<GameScreen>() is not { GivesWay: false }) return;
        if (opened.InChildren<Canvas>() is [{ Order: not (int)Layer.Screen }, ..]) return;
        foreach (Node other in Roots.ToArray())
            if (other != opened && other.Get<GameScreen>() is { WaitsBehind: false }) Destroy(other);
    }

    /// <summary>
    /// The player is called here from wherever he is: other screens close, also those that wait hidden, open questions are withdrawn, and what he has
    /// just asked for doesn't come any more.
    /// </summary>
    protected void CallPlayer()
    {
        foreach (Node other in Roots.ToArray())
        {
            if (other == node || other.Get<GameScreen>() is not { HoldsFight: false } screen) continue;
            screen.OnCalledAway();
            Destroy(other);
        }
        uiPopup.Withdraw();
        uiFade.Withdraw(node);
        uiLoading.Withdraw();
    }
}
