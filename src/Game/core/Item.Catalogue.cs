namespace Strovia.Game.core;

public partial class Item
{
    private const int MergeLevels = 4;

    private static readonly List<RecordTable<Item>.Row> kinds = new RecordTable<Item>("tables/items.txt").Rows;

    /// <summary>Chance in percent of rarity 4, 3, 2 and 1 by difficulty; the rest is rarity 0.</summary>
    private static readonly int[][] dropChances = [[0, 0, 1, 15], [1, 2, 8, 55], [5, 12, 20, 63]];

    /// <summary>Every item there is, by rarity 0 to 4. The records are shared: copy one before changing it.</summary>
    public static List<Item>[] listRarity;

    /// <summary>Fills the catalogue, the first time: all regular kinds at each merge level, then the special ones.</summary>
    public static void initItemsAll()
    {
        if (listRarity != null) return;
        listRarity = [[], [], [], [], []];
        Item[] all = [.. kinds.Select(k => new Item(k.Key))];
        for (int level = 0; level < MergeLevels; level++)
            foreach (Item kind in all)
                if (kind.baseRarity == 0) initItem($"{kind.name}_{level}");
        foreach (Item kind in all)
            if (kind.baseRarity > 0) initItem(kind.fullName);
    }

    public static void initItem(string itemID)
    {
        var item = new Item(itemID);
        listRarity[item.GetRarity()].Add(item);
    }

    /// <summary>Draws an item for a drop; harder fights drop rarer ones.</summary>
    public static Item GetRndItem()
    {
        int roll = Common.RndReal(100), rarity = 0;
        if (Global.diffID >= 0 && Global.diffID < dropChances.Length)
        {
            int sum = 0;
            int hit = Array.FindIndex(dropChances[Global.diffID], chance => roll < (sum += chance));
            if (hit >= 0) rarity = 4 - hit;
        }
        return listRarity[rarity][Common.RndReal(listRarity[rarity].Count)];
    }
}
