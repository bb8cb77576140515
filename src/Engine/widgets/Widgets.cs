namespace Strovia.Engine;

/// <summary>
/// Place of a control in its parent, in canvas units (1280 x 720 at the reference size), y up. Anchors are fractions of the
/// parent's size; Position is the pivot's place relative to the anchors' middle; Size adds to the distance between the anchors.
/// </summary>
public sealed class Rect : Component
{
    public Vec2 AnchorMin = new(.5f, .5f), AnchorMax = new(.5f, .5f), Pivot = new(.5f, .5f);
    public Vec2 Position, Size;
}

/// <summary>A surface with controls over the scene. Higher orders lie on top.</summary>
public sealed class Canvas : Component
{
    public int Order;
}

/// <summary>Opacity and usability of everything below a node.</summary>
public sealed class CanvasGroup : Component
{
    public float Alpha = 1;
    public bool Interactable = true, BlocksPointer = true;
}

/// <summary>A picture or a filled shape on a canvas.</summary>
public sealed class Image : Component
{
    public Sprite? Sprite;
    public Rgba Color = Rgba.White;
    /// <summary>How much of the picture is shown, 0 to 1, from the left or from below.</summary>
    public float Fill = 1;
    public bool FillUpwards;
    public bool BlocksPointer = true;
}

public enum Align { Left, Center, Right }

public sealed class Text : Component
{
    public string Value = "";
    public Rgba Color = Rgba.White;
    public float Size = 22;
    public Align Align = Align.Center;
    /// <summary>Style of the widget kit: "headline", "button", "label", "body", "small", "giant".</summary>
    public string Style = "label";
    public bool Wrap;
}

/// <summary>Base of all controls that can be selected and pressed.</summary>
public abstract class Selectable : Component
{
    public bool Interactable = true;
    public Node? Up, Down, Left, Right;
}

public sealed class Button : Selectable
{
    private readonly List<Action> handlers = [];
    public void OnClick(Action handler) => handlers.Add(handler);
    public void SetClick(Action handler) { handlers.Clear(); handlers.Add(handler); }
    public void Click() { foreach (Action h in handlers.ToArray()) h(); }
}

public sealed class Toggle : Selectable
{
    private bool on;
    public event Action<bool>? Changed;
    public bool On { get => on; set { if (on == value) return; on = value; Changed?.Invoke(value); } }
    public void SetSilently(bool value) => on = value;
}

public sealed class Slider : Selectable
{
    private float value;
    public float Min, Max = 1;
    public event Action<float>? Changed;
    public event Action? DragEnded;
    public float Value { get => value; set { float v = Math.Clamp(value, Min, Max); if (v == this.value) return; this.value = v; Changed?.Invoke(v); } }
    public void SetSilently(float v) => value = Math.Clamp(v, Min, Max);
    public void EndDrag() => DragEnded?.Invoke();
}

public sealed class Dropdown : Selectable
{
    private int value;
    public List<string> Options = [];
    public event Action<int>? Changed;
    public int Value { get => value; set { if (value == this.value) return; this.value = value; Changed?.Invoke(value); } }
    public void SetSilently(int v) => value = v;
}

public sealed class TextField : Selectable
{
    private string value = "";
    public int MaxLength = 40;
    public bool Secret;
    public event Action<string>? Changed;
    public event Action<string>? Ended;
    public string Value { get => value; set { if (value == this.value) return; this.value = value; Changed?.Invoke(value); } }
    public void End() => Ended?.Invoke(value);
}

/// <summary>Shows a part of its first child, which may be larger than itself.</summary>
public sealed class ScrollView : Component
{
    /// <summary>0 = top or left, 1 = bottom or right.</summary>
    public float Position;
    public bool Horizontal;
}
