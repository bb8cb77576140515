namespace Strovia.Engine;

/// <summary>One of several options. Open, its list is the child "Dropdown List", whose controls choose.</summary>
public sealed class Dropdown : Selectable
{
    public const string ListName = "Dropdown List";

    private int selectedIndex;
    public List<string> Options = [];
    public event Action<int>? Changed;

    /// <summary>Makes the open list: a node with one control for each option, which calls <see cref="Choose"/>.</summary>
    public Func<Dropdown, Node>? MakeList;

    public int SelectedIndex { get => selectedIndex; set { if (value == this.selectedIndex) return; this.selectedIndex = value; Changed?.Invoke(value); } }
    public string SelectedOption => selectedIndex >= 0 && selectedIndex < Options.Count ? Options[selectedIndex] : "";
    public bool IsOpen => node.Find(ListName) != null;
    public void SetSilently(int index) => selectedIndex = index;

    public void Open()
    {
        if (IsOpen || MakeList == null || Options.Count == 0) return;
        Node list = MakeList(this);
        list.Name = ListName;
        list.SetParent(node, false);
    }

    public void Close() => World.DestroyNow(node.Find(ListName));

    public void Choose(int index)
    {
        Close();
        SelectedIndex = index;
    }

    public override void Press() { if (IsOpen) Close(); else Open(); }
    protected override void OnCloned() => Options = [.. Options];
}
