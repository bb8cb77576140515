namespace Strovia.Game.core;

public partial class Item
{
    public static List<Item>[] listRarity;
    public Item() { }
    public Item(string itemID) => throw new NotImplementedException();
    public static void initItemsAll() => throw new NotImplementedException();
    public static void initItem(string itemID) => throw new NotImplementedException();
    public int GetRarity() => baseRarity + mergeCount;
    public void UpdateStats() => throw new NotImplementedException();
    public static void sortItems() => throw new NotImplementedException();
    public static int GetItemCount(string itemID) => throw new NotImplementedException();
    public static int GetItemCount(Item item) => GetItemCount(item.fullName);
    public static void SetItemCount(Item item, int count) => throw new NotImplementedException();
    public int GetEquipCount() => throw new NotImplementedException();
    public static void UpdateEquipCount(Item item) => throw new NotImplementedException();
    public static Item GetRndItem() => throw new NotImplementedException();

    /// <summary>1 for every item</summary>
    public int lv;
    /// <summary>Not used (0)</summary>
    public float xp;
    /// <summary>The kind's stats at merge level 0, by stat index (0 physical damage, 1 maximum HP, 2 magic damage, 3 luck)</summary>
    public int[] baseStats = new int[4];
    /// <summary>The stats at the record's merge level; this is what an equipped item adds to a fighter (CharInfo.GetStat</summary>
    public int[] updatedStats = new int[4];
    /// <summary>The translation of the localisation term "item" + kind; the kind name when there is none</summary>
    public string displayName = "";
    /// <summary>The kind name</summary>
    public string name = "";
    /// <summary>The item id: kind "_" merge level</summary>
    public string fullName = "";
    /// <summary>0 for the regular kinds; specials: 1 Petrol, 2 Acid, 3 Shard, 4 Zapper, 5 SwordMX, 6 Crow</summary>
    public int element;
    /// <summary>0 for the regular kinds, 4 for the specials</summary>
    public int baseRarity;
    /// <summary>Merge level, 0 to 3 for the regular kinds</summary>
    public int mergeCount;
    /// <summary>Copies owned (in the owned list)</summary>
    public int dupeCount;
    /// <summary>Copies currently equipped by the player's fighters</summary>
    public int equipCount;
}
