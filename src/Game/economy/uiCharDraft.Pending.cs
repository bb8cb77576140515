namespace Strovia.Game.economy;

public partial class uiCharDraft : Component
{
    public static string poolID = "", draftCharID = "", backTo;
    public static readonly List<string> list = [];
    public static bool drafted;

    public static void SetDraftList(string pool)
    {
        poolID = pool;
        list.Clear();
        Global.GetStarList(2, list);
    }

    public static string GetLocalDraft(string pool)
    {
        SetDraftList(pool);
        return list[Common.RndReal(list.Count)];
    }
}
