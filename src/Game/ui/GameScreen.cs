namespace Strovia.Game.ui;

/// <summary>
/// What all screens share. <see cref="Kit.Screen"/> gives each its <see cref="Layer"/>; whatever is on top takes the keys, the gamepads
/// and the pointer, and gives them back to where they were.
/// </summary>
public abstract class GameScreen : Component
{
    /// <summary>The screen of a kind that was opened last, or null.</summary>
    protected static T Open<T>() where T : GameScreen
    {
        for (int i = Roots.Count - 1; i >= 0; i--)
            if (Roots[i].Get<T>() is { } screen) return screen;
        return null;
    }

    /// <summary>It is kept, hidden, while the player is on screens that lead back to it.</summary>
    protected virtual bool WaitsBehind => false;

    /// <summary>A control or group by its path; null when there is none.</summary>
    protected Node Part(string path) => Area.Find(path);

    /// <summary>What holds all controls.</summary>
    protected virtual Node Area => node.Find("Canvas/iPhoneXScaling");

    /// <summary>Goes to another screen, which takes the place of this one. False when it doesn't: nothing has changed then.</summary>
    protected bool Leave(string to, string sound = "sfxClick1")
    {
        Common.PlaySound(sound);
        return uiFade.fadeAndLoad(to, node);
    }

    /// <summary>Goes back to where the player came from.</summary>
    protected bool Return(string to) => Leave(to, "sfxBack1");

    /// <summary>Opens something over this screen.</summary>
    protected static bool Cover(string with)
    {
        Common.PlaySound("sfxClick1");
        return uiFade.fadeAndLoad(with, null);
    }

    /// <summary>A whole screen has opened: the player can't be on another one too.</summary>
    internal static void EndOthers(Node opened)
    {
        if (opened.Get<GameScreen>() == null || opened.InChildren<Canvas>()[0].Order != (int)Layer.Screen) return;
        foreach (Node other in Roots.ToArray())
            if (other != opened && other.Get<GameScreen>() is { WaitsBehind: false }) Destroy(other);
    }
}
