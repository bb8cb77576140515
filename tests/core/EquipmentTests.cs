namespace Strovia.Tests.core;

public sealed class EquipmentTests : IDisposable
{
    private readonly TestSession session = new();

    public void Dispose() => session.Dispose();

    public EquipmentTests()
    {
        World.Reset();
        Global.mode = GameMode.None;
        Global.MyCharRecords.Clear();
        Global.charList = ["Steve", "Vudad"];
        Global.itemList = [NewOwnedItem("Bat_1", 1), NewOwnedItem("Shoe_2", 2), NewOwnedItem("Soda_0", 0)];
    }

    [Fact]
    public void NobodyWearsMoreThanThePlayerOwns()
    {
        Item bat = Global.GetMyItem("Bat_1");
        Equip("Steve", bat, null, bat);
        Equip("Vudad", bat, null, bat);
        Item.UpdateEquipCount(bat);
        Assert.Equal("Steve,Bat_1,,|Vudad,,,", CharInfo.GetEquipStr());
        Assert.Equal(1, bat.GetEquipCount());
    }

    [Fact]
    public void WornItemsAreRestoredFromText()
    {
        Equip("Steve", null, Global.GetMyItem("Soda_0"), Global.GetMyItem("Shoe_2"));
        CharInfo.SetEquipStr("Steve,Bat_1,Nothing_0,|Beadle,Bat_1,,|Nobody,Bat_1,,|Vudad,Shoe_2|");
        Assert.Equal("Steve,Bat_1,Soda_0,Shoe_2|Vudad,Shoe_2,,", CharInfo.GetEquipStr());
        Global.charList = [];
        Assert.Equal("", CharInfo.GetEquipStr());
    }

    [Fact]
    public void AnItemInTheListIsOwnedAtLeastOnce()
    {
        Assert.Equal((1, 2, 0), (Item.GetItemCount("Soda_0"), Item.GetItemCount("Shoe_2"), Item.GetItemCount("Hat_0")));
        Assert.Equal(1, Global.GetMyItem("Soda_0").dupeCount);
    }

    [Fact]
    public void RareItemsComeFirst()
    {
        Global.itemList = [NewOwnedItem("Bat_0", 1), NewOwnedItem("Petrol_0", 1), NewOwnedItem("Shoe_3", 1), NewOwnedItem("Hat_0", 1)];
        Item.sortItems();
        Assert.Equal("Petrol_0 Shoe_3 Bat_0 Hat_0", string.Join(' ', Global.itemList.Select(i => i.fullName)));
    }

    private static Item NewOwnedItem(string id, int copies) => new(id) { dupeCount = copies };
    private static void Equip(string fighter, params Item[] items) => items.CopyTo(Global.getCharInfo(fighter).itemList, 0);
}
