namespace Strovia.Engine;

/// <summary>Multi-touch: further fingers reach only a <see cref="PointerArea"/>, so that one thumb steers while the other strikes.</summary>
public static partial class Pointer
{
    private static readonly List<(long Finger, PointerArea? Area, Vec2 At)> fingers = [];

    private static void FollowFingers(IReadOnlyList<(long Finger, Vec2 At)> down, bool isTaken)
    {
        for (int i = fingers.Count - 1; i >= 0; i--)
        {
            (long finger, PointerArea? held, Vec2 at) = fingers[i];
            if (!isTaken && down.Any(f => f.Finger == finger)) continue;
            fingers.RemoveAt(i);
            if (World.Exists(held)) held.OnUp(at, isClick: false);
        }
        if (isTaken) return;
        foreach ((long finger, Vec2 pixels) in down)
        {
            Vec2 at = Layout.ToCanvas(pixels);
            int index = fingers.FindIndex(f => f.Finger == finger);
            PointerArea? touched = index >= 0 ? fingers[index].Area : TopAt(at) is { } top && Modal.AllowsInput(top) ? top.InParents<PointerArea>() : null;
            if (index < 0)
            {
                fingers.Add((finger, touched, at));
                touched?.OnDown(at);
                continue;
            }
            Vec2 moved = at - fingers[index].At;
            fingers[index] = (finger, touched, at);
            if (moved != default && World.Exists(touched)) touched.OnDrag(at, moved);
        }
    }
}
