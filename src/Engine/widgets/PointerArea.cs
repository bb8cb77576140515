namespace Strovia.Engine;

/// <summary>A surface that gets the raw pointer events, such as a touch pad or a map. Places and distances are in canvas units.</summary>
public sealed class PointerArea : Component
{
    public event Action<Vec2>? Down, Up, Click;
    /// <summary>Place of the pointer, and its movement since the last frame.</summary>
    public event Action<Vec2, Vec2>? Drag;

    internal void OnDown(Vec2 at) => Down?.Invoke(at);
    internal void OnDrag(Vec2 at, Vec2 moved) => Drag?.Invoke(at, moved);
    internal void OnUp(Vec2 at, bool isClick)
    {
        Up?.Invoke(at);
        if (isClick) Click?.Invoke(at);
    }
}
