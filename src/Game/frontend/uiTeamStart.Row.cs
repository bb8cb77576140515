namespace Strovia.Game.frontend;

/// <summary>The fighters in their row, which the player can change by dragging one to another place.</summary>
public sealed partial class uiTeamStart
{
    private const float spacing = 1.8f, RowWidth = 10, CardGap = 12;
    private const float FighterSize = 1.16f, Reach = .8f, StandSeconds = 1.2f, CardSize = .72f;
    private const int Wriggle = 25, FrontOrder = 12, LastAccountLevel = 20;

    /// <summary>The fighter being dragged, and where he is.</summary>
    public Node objDrag;
    public Vec3 dragPos = new(0, 0, 20), startDragPos;

    public void updateDisplay()
    {
        Node template = Area.Find("charInfoAll/charInfo"), chars = Area.Find("world/chars");
        TeamCard.Clear(template);
        ShowAccount();
        List<string> team = Global.teamListStory;
        foreach (Node left in chars.Children.ToArray())
            if (!team.Contains(left.Name)) DestroyNow(left);
        BuildDiscs(team.Count);
        float width = Math.Min(spacing, RowWidth / Math.Max(1, team.Count));
        for (int i = team.Count - 1; i >= 0; i--) ShowMember(template, chars, team[i], i, (i - (team.Count - 1) / 2f) * width, width);
        Area.Find("world/cursorArrow").Active = team.Contains(selectedCharID);
        if (Global.currentStageInfo != null) ShowRule(Global.currentStageInfo);
    }

    private void ShowMember(Node template, Node chars, string id, int member, float x, float width)
    {
        Node fighter = chars.Find(id) ?? Stand(chars, id);
        if (fighter != null)
        {
            fighter.LocalPosition = new(x, 0);
            fighter.SetSiblingIndex(chars.Children.Count);
            fighter.Get<Figure>()?.Order = FrontOrder - member;
        }
        CharInfo info = Global.getCharInfo(id);
        Node card = TeamCard.Copy(template, id, x * WorldLayer.UnitsPerMeter,
            Math.Min(CardSize, (width * WorldLayer.UnitsPerMeter - CardGap) / Kit.CardWidth));
        TeamCard.ShowLevel(card, info, "Lv. Max");
        card.Find("captain").Active = member == 0;
        card.Get<Button>().SetClick(() => MakeCaptain(id));
        if (id != selectedCharID) return;
        Area.Find("world/cursorArrow").LocalPosition = new(x, RigData.BarY(id) * FighterSize);
        Services.Log.Line("updateDisplay selectedCharID=" + id);
    }

    private static Node Stand(Node chars, string id)
    {
        if (Instantiate("char" + id, chars) is not { } fighter) return null;
        fighter.Name = id;
        Vec3 scale = fighter.LocalScale;
        fighter.LocalScale = new(scale.x * FighterSize, scale.y * FighterSize, 1);
        fighter.Get<Animator>().Play("stand", 1 / StandSeconds, Common.Rnd(1.0f), loop: true);
        return fighter;
    }

    /// <summary>What a drag does, for those who have no pointer: the chosen one goes first.</summary>
    private void MakeCaptain(string id)
    {
        if (IsBusy()) return;
        blockBtnFrame = 0;
        Common.PlaySound("sfxClick5");
        Global.teamListStory.Remove(id);
        Global.teamListStory.Insert(0, id);
        selectedCharID = id;
        updateDisplay();
    }

    // ---- Dragging ----

    public void btnBGDn(Vec2 at)
    {
        if (objDrag != null || FighterAt(at) is not { } fighter) return;
        Node world = Area.Find("world");
        objDrag = fighter;
        selectedCharID = fighter.Name;
        fighter.SetParent(world);
        startDragPos = dragPos = fighter.LocalPosition with { z = 20 };
        Global.teamListStory.Remove(selectedCharID);
        Common.PlaySound("sfxClick1");
        updateDisplay();
        Services.Log.Line("objDrag=" + selectedCharID);
    }

    /// <summary>The foremost fighter under the pointer.</summary>
    private Node FighterAt(Vec2 at)
    {
        Vec3 place = Area.Find("world").ToLocal(at);
        IReadOnlyList<Node> fighters = Area.Find("world/chars").Children;
        for (int i = fighters.Count - 1; i >= 0; i--)
            if (Math.Abs(place.x - fighters[i].LocalPosition.x) < Reach && place.y > -.2f && place.y < RigData.BarY(fighters[i].Name) * FighterSize)
                return fighters[i];
        return null;
    }

    public void btnBGDrag(Vec2 moved)
    {
        if (objDrag == null) return;
        Vec3 unit = Area.Find("world").Scale;
        dragPos += new Vec3(moved.x / unit.x, moved.y / unit.y);
        objDrag.LocalPosition = dragPos;
    }

    public override void OnStep()
    {
        if (objDrag?.Get<Animator>() is not { } animator) return;
        float there = Common.frameCount % Wriggle / (float)Wriggle;
        animator.Play("hurt", 0, .2f * (Common.frameCount % (2 * Wriggle) < Wriggle ? there : 1 - there));
    }

    public void btnBGUp()
    {
        if (objDrag == null) return;
        DestroyNow(objDrag);
        objDrag = null;
        List<string> team = Global.teamListStory;
        int place = (int)MathF.Ceiling((dragPos.x + spacing * (team.Count - 1) * .5f) / spacing);
        team.Insert(Math.Clamp(place, 0, team.Count), selectedCharID);
        Common.PlaySound("sfxClick5");
        for (int i = team.Count - 1; i >= 0; i--)
            if (team.LastIndexOf(team[i]) != i) team.RemoveAt(i);
        updateDisplay();
    }

    // ---- Around the row ----

    private void BuildDiscs(int count)
    {
        Node discs = Area.Find("discs");
        foreach (Node old in discs.Children.Skip(2).ToArray()) DestroyNow(old);
        float width = Math.Min(spacing, RowWidth / Math.Max(1, count));
        for (int i = count - 1; i >= 0; i--)
        {
            Node disc = discs.Find(i == 0 ? "first" : "disc").Clone();
            disc.Get<Rect>().Position += new Vec2((i - (count - 1) / 2f) * width * WorldLayer.UnitsPerMeter, 0);
            disc.Active = true;
            disc.SetParent(discs, false);
        }
    }

    private void ShowAccount()
    {
        Node account = Area.Find("accountLevel");
        bool isFull = Global.acctLv >= LastAccountLevel;
        float share = isFull ? 1 : Math.Min(1, Global.acctXP / Global.getMaxAcctXP(Global.acctLv));
        account.SetText("txtLevel", Global.acctLv.ToString());
        account.Find("bgFill").Get<Skin>().Value = share;
        account.SetText("txtPercent", isFull ? "Max" : MathF.Round(share * 100) + "%");
        account.SetText("txtLvl", Global.GetStarNext().ToString());
        foreach (string next in (string[])["txtNext", "txtLvl", "imageStar"]) account.Find(next).Active = !isFull;
    }

    /// <summary>Shows what the stage demands, and whether the team does it.</summary>
    private void ShowRule(StageInfo stage)
    {
        Node rule = Area.Find("uiRule");
        string who = stage.justCaptain ? "Captain" : "";
        if (stage.charStar > 0) Mark($"star{who}/{GetNextStar(stage.charStar)}star");
        if (stage.charType > 0) Mark($"type{who}/type{GetNextType(stage.charType)}");
        rule.Find("iconTick").Active = IsTeamAllowed(stage);

        void Mark(string path)
        {
            Node mark = rule.Find(path);
            rule.Active = mark.Parent.Active = mark.Active = true;
        }
    }
}
