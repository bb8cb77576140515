namespace Strovia.Engine;

/// <summary>Multi-touch: further fingers reach only a <see cref="PointerArea"/>, so that one thumb steers while the other strikes.</summary>
public static partial class Pointer
{
    private static readonly List<(long Finger, PointerArea? Area, Vec2 At)> fingers = [];

    private static void FollowFingers(IReadOnlyList<(long Finger, Vec2 At)> fingersDown, bool isInputBlocked)
    {
        for (int i = fingers.Count - 1; i >= 0; i--)
        {
            (long finger, PointerArea? heldArea, Vec2 point) = fingers[i];
            if (!isInputBlocked && fingersDown.Any(f => f.Finger == finger)) continue;
            fingers.RemoveAt(i);
            if (World.Exists(heldArea)) heldArea.OnUp(point, isClick: false);
        }
        if (isInputBlocked) return;
        foreach ((long finger, Vec2 pixels) in fingersDown)
        {
            Vec2 point = Layout.ToCanvas(pixels);
            int index = fingers.FindIndex(f => f.Finger == finger);
            PointerArea? area = index >= 0 ? fingers[index].Area : FindAt(point) is { } top && Modal.AllowsInput(top) ? top.GetInParents<PointerArea>() : null;
            if (index < 0)
            {
                fingers.Add((finger, area, point));
                area?.OnDown(point);
                continue;
            }
            Vec2 movement = point - fingers[index].At;
            fingers[index] = (finger, area, point);
            if (movement != default && World.Exists(area)) area.OnDrag(point, movement);
        }
    }
}
