namespace Strovia.Game.ui;

/// <summary>A row of button signs. Under a cursor it stands at the right edge of the selected control.</summary>
public sealed class btnHint : Component
{
    public bool showBtnA, showBtnB, showBtnX, showBtnY, showBtnL, showBtnR, showBtnUp;
    /// <summary>The signs stand for the skills of a fighter, which lie on other buttons in each layout.</summary>
    public bool showSkills;
    public bool isPlusing = true;

    private List<HLShowButton>[] groups = [];

    public override void OnStart() => groups = [.. node.Children.Select(c => c.InChildren<HLShowButton>())];

    public override void OnFrame()
    {
        foreach (List<HLShowButton> signs in groups)
        {
            if (signs.Count is 0 or > 2) continue;
            foreach (HLShowButton sign in signs) sign.SetFlags(false, false, false, false, false, false, false);
            if (signs.Count == 1) Fill(signs[0], remapSkills: false);
            else
                foreach (HLShowButton sign in signs)
                    if (sign.isABXY != Global.isGamepadNeutral) Fill(sign, remapSkills: true);
        }
        if (isPlusing && node.Parent?.Parent?.Name.StartsWith("cursor", StringComparison.Ordinal) == true) FollowSelection();
    }

    private void Fill(HLShowButton sign, bool remapSkills)
    {
        if (sign.isSkills != showSkills) return;
        if (!showSkills || !remapSkills)
        {
            sign.SetFlags(showBtnA, showBtnB, showBtnX, showBtnY, showBtnL, showBtnR, showBtnUp);
            return;
        }
        if (Global.gamepadABXYBAYX is not (1 or 2) && !Global.isGamepadNeutral) return;
        switch (Global.gamepadLayout)
        {
            case 1: sign.SetFlags(showBtnB, showBtnY, showBtnA, showBtnX, showBtnL, showBtnR, showBtnUp); break;
            case 2: sign.SetFlags(showBtnA, showBtnB, showBtnX, showBtnY, showBtnL, showBtnR, showBtnUp); break;
            case 3: sign.SetFlags(showBtnX, showBtnY, showBtnA, showBtnB, showBtnL, showBtnR, showBtnUp); break;
        }
    }

    private void FollowSelection()
    {
        if (Selection.Current is not { } selected || selected.Get<Rect>() is not { } rect) return;
        node.Position = selected.Position + new Vec3(rect.Extent.x * selected.Scale.x / 2, 0);
    }
}
