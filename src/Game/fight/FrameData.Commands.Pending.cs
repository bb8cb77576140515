namespace Strovia.Game.fight;

public partial class FrameData
{
    /// <summary>Commands by frame and slot.</summary>
    public static readonly Dictionary<string, string> cmds = [];
    public static readonly List<FrameData> snaps = [];

    public static void snapFramesAll() { }

    /// <summary>Runs a match command, words separated by blanks.</summary>
    public static void processCmd(string strCmd, string cmdID)
    {
        string[] words = strCmd.Split(' ');
        if (words is not ["setBadge", var id, var badge, var name] || !GameObj.objectMap.TryGetValue(id, out GameObj obj) || !Exists(obj)) return;
        obj.badge = badge;
        obj.displayName = Uri.UnescapeDataString(name);
    }
}
