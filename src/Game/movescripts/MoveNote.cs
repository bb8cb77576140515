namespace Strovia.Game.movescripts;

/// <summary>What a script says about a move while it is played on nobody.</summary>
internal sealed class MoveNote
{
    public string Clip;
    public int Frames;
    public bool Loops;
    public readonly List<Strike> Strikes = [];
    public readonly List<int> Punches = [];
    public Release? Release;

    public void Show(string clip, int frames, bool loops)
    {
        if (Clip == null) (Clip, Frames, Loops) = (clip, frames, loops);
    }

    /// <summary>The last frame of a window doesn't hit any more, so a window of one frame never does.</summary>
    public void Hit(double x, double y, double width, double height, int start, int frames)
    {
        var strike = new Strike((float)x, (float)y, (float)width, (float)height, start, start + frames - 2);
        if (width > 0 && strike.End >= start && !Strikes.Contains(strike)) Strikes.Add(strike);
    }
}
