namespace Strovia.Game.core;

public partial class CharInfo
{
    /// <summary>Factor of the upgrade points by stars: on the team tour they count more for fighters with fewer stars.</summary>
    private static readonly float[] tourStatFactors = [1, 1.3f, 1.2f, 1.1f, 1];

    /// <summary>Upgrade points of a stat in the present mode, without items.</summary>
    public int GetStatNoItem(int stat) => Math.Max(0, GetPointsInMode(stat));

    /// <summary>Upgrade points of a stat with those of the worn items: the value that a fight uses.</summary>
    public int GetStat(int stat)
    {
        int sum = GetPointsInMode(stat);
        foreach (Item? item in itemList)
            if (item != null) sum += item.updatedStats[stat];
        return Math.Max(0, sum);
    }

    private int GetPointsInMode(int stat) =>
        Global.isCoop ? (int)Math.Round((double)(stats[stat] * tourStatFactors[starCount]), MidpointRounding.ToEven) : stats[stat];

    /// <summary>The worn items of all fighters as text: "Steve,Bat_0,,Shoe_2|Vudad,,,".</summary>
    public static string GetEquipStr()
    {
        string text = string.Join('|', Global.charList.Select(id =>
            id + string.Concat(Global.getCharInfo(id).itemList.Select(item => "," + item?.fullName))));
        Services.Log.Info("getEquipStr " + text);
        return text;
    }

    /// <summary>Puts on the items of such a text, as far as the player owns them.</summary>
    public static void SetEquipStr(string text)
    {
        Services.Log.Info("setEquipStr " + text);
        foreach (string entry in text.Split('|'))
        {
            string[] parts = entry.Split(',');
            CharInfo info = Global.getCharInfo(parts[0]);
            if (info == null || info.starCount <= 0) continue;
            for (int slot = 0; slot < info.itemList.Length && slot + 1 < parts.Length; slot++)
                info.itemList[slot] = Global.GetMyItem(parts[slot + 1]) ?? info.itemList[slot];
        }
    }
}
