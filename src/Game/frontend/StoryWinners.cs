namespace Strovia.Game.frontend;

/// <summary>Puts the player's fighters into the first ending.</summary>
public static class StoryWinners
{
    private const int Places = 4;

    /// <summary>Replaces the team of the cutscene by empty places.</summary>
    public static void KeepPlaces(Node world)
    {
        for (int i = 0; i < Places; i++)
        {
            world.Find("team" + i)?.SetParent(null);
            var parent = new Node("charParent" + i, world) { LocalPosition = new(-1.6f * i, 0) };
            new Node("char", parent);
        }
    }

    /// <summary>The story team, captain first, and as many other fighters of the player as there is room for.</summary>
    public static void Fill(Node world)
    {
        for (int i = 0; i < Places; i++) world.Part($"charParent{i}/char").Active = false;
        int place = 0;
        foreach (string id in Global.teamListStory)
            if (place < Places && string.IsNullOrEmpty(id)) Global.LogException("charID is null for uiCutScene loadWinners");
            else if (place < Places) Stand(world.Part("charParent" + place++), id);
        HashSet<string> team = [.. Global.teamListStory.Where(id => !string.IsNullOrEmpty(id)).Select(CharInfo.BaseName)];
        foreach (string id in Global.charList)
            if (place < Places && !string.IsNullOrEmpty(id) && !team.Contains(id)) Stand(world.Part("charParent" + place++), id);
    }

    private static void Stand(Node parent, string id)
    {
        if (Instantiate("char" + id, parent) is not { } fighter) return;
        fighter.Part<Animator>().Play("stand", 1, Common.Rnd(1.0f), loop: true);
        fighter.Find("shadow")?.Show(false);
        fighter.LocalPosition = default;
    }
}
