namespace Strovia.Game.frontend;

/// <summary>What the running pictures of a show can ask for at a moment of their clip.</summary>
public sealed class TimelineEvents : Component
{
    /// <summary>Where in its clip it starts at most, as a share; 0 always starts at the beginning.</summary>
    public float animationRndRatio;

    public void nextScene() => throw new NotImplementedException();
    public void swapToon(string path) => throw new NotImplementedException();
    public void Disable() => node.Active = false;
    public void remove() => Destroy(node);
    public void playSound(string s) => Common.PlaySound(s);
    public void playMusic(string s) => Common.PlayMusic(s);
}
