namespace Strovia.Game.frontend;

/// <summary>Handles the events in animation clips of cutscenes, such as sounds and the call for the next panel.</summary>
public sealed class TimelineEvents : Component
{
    public const string NextPanelEvent = "nextScene";

    /// <summary>The clip starts at a random place up to this share of its length.</summary>
    public float animationRndRatio;

    public override void OnStart()
    {
        if (Get<Animator>() is not { } animator) return;
        animator.OnEvent = HandleEvent;
        if (animationRndRatio > 0 && animator.Clip != "") animator.Progress = Rng.Visual.Next(1000) / 1000f * animationRndRatio;
    }

    /// <summary>An operation and its argument, as in "sound showClap".</summary>
    private void HandleEvent(string command)
    {
        string[] words = command.Split(' ', 2);
        switch (words[0])
        {
            case NextPanelEvent: nextScene(); break;
            case "swapToon": swapToon(words[1]); break;
            case "Disable": Disable(); break;
            case "remove": remove(); break;
            case "sound": playSound(words[1]); break;
            case "music": playMusic(words[1]); break;
        }
    }

    public void nextScene()
    {
        if (Exists(uiPVPEnding.instance)) uiPVPEnding.showScene(uiPVPEnding.sceneID + 1);
        else if (Exists(uiEndCoop.instance)) uiEndCoop.instance.doFinish();
        else uiCutscene.showScene(uiCutscene.sceneID + 1);
    }

    /// <summary>Shows the next of several variants of a thing, after the last the first again.</summary>
    public void swapToon(string path)
    {
        if (node.Find(path) is not { Children.Count: > 0 } toon) return;
        int shownIndex = 0;
        for (int i = toon.Children.Count - 1; i >= 0; i--)
            if (toon.Children[i].Active) shownIndex = i;
        toon.Children[shownIndex].Active = false;
        toon.Children[(shownIndex + 1) % toon.Children.Count].Active = true;
    }

    public void Disable() => node.Active = false;
    public void remove() => Destroy(node);
    public void playSound(string s) => Common.PlaySound(s);
    public void playMusic(string s) => Common.PlayMusic(s);
}
