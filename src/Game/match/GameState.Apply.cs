namespace Strovia.Game.match;

public partial struct GameState
{
    /// <summary>Makes the fight match the record. Values that it lacks start as at the beginning of a state, and other objects are removed.</summary>
    internal void Apply()
    {
        GameObj.TakeBackCredits(Global.gameFrame);
        foreach (GameObj obj in GameObj.objList) obj.keepAlive = false;
        if (Global.isPVP && state > 0)
        {
            ApplyMatch();
            GameObj[] fighters = ApplyFighters(), things = ApplyThings();
            KeepWhatDidNotFit(GameObj.fighterList, fighters);
            KeepWhatDidNotFit(Weapon.list, things);
            Sort(fighters, things);
            foreach (GameObj f in fighters)
                if (f != null) FindGrabbed(f);
            Global.UpdateTeamListGame();
            Common.rndID = commonRndID;                     // the scripts have drawn random numbers meanwhile
        }
        EndForgotten(GameObj.fighterList);
        EndForgotten(Weapon.list);
        Outside.Hud.Refresh();
    }

    private void ApplyMatch()
    {
        (uiFrameManager.state, uiFrameManager.stateFrame, Global.diffID) = (state, stateFrame, diffID);
        (GameObj.superPauseAllFrame, Common.rndID) = (superPause, commonRndID);
        for (int t = 0; t < Teams; t++)
        {
            uiFrameManager.pvpSpawnNo[t + 1] = pvpSpawnNo[t];
            string[] entries = teamList[t].ToString().Split(',');
            for (int i = 0; i < TeamSize && i < entries.Length; i++)
                if (Multi.IsEntry(entries[i]) && !(teamList[t].IsFull && IsCut(entries[i], Global.teamListPVP[t + 1, i])))
                    Global.teamListPVP[t + 1, i] = entries[i];
        }
    }

    private static bool IsCut(string text, string? whole) => whole?.StartsWith(text, StringComparison.Ordinal) == true;

    // ---- Fighters ----

    private GameObj[] ApplyFighters()
    {
        var applied = new GameObj[Fighters];
        for (int i = 0; i < Fighters; i++)
        {
            if (!IsKnownFighter(charList[i])) continue;
            Player f = FindFighter(charList[i]);
            if (!Exists(f)) continue;
            Read(charList[i], f);
            PlaceBoxes(f);
            if (HeldBy(f) is { } ctrl)
                for (int k = 0; k < Inputs; k++) ctrl.Value((FighterInput)k) = keys[Inputs * (f.teamID - 1) + k];
            applied[i] = f;
        }
        return applied;
    }

    private static Player FindFighter(in SyncChar s)
    {
        string identity = s.objID.ToString(), name = "char" + s.prefabName;
        if (Find(identity, name) is Player known) return known;
        MakeRoom(identity);
        bool isOwn = identity == "p" + Global.GetPhotonPlrID();
        Player fighter = Returning.Fighter(name, identity, s.teamID, identity.StartsWith('e'), isOwn ? HolCtrl.CTRL_CKEYS1 : 0);
        Player.SetPlrList(s.teamID - 1, fighter);
        if (isOwn) uiFrameManager.pvpTeamID = s.teamID;
        return fighter;
    }

    private static void Read(in SyncChar s, Player f)
    {
        f.state = s.state;
        f.baseState();
        (f.attackID, f.grabAnim, f.grabbedID, f.targetID) = (Whole(s.attackID), s.grabAnim.ToString(), Whole(s.grabbedID), Whole(s.targetID));
        ReadHurt(f, s.hurtID0, s.hurtID1, s.hurtID2);
        f.hurtVel = s.hurtVel;
        f.Place = s.pos;
        f.tempVec = s.tempVec;
        f.vel = new(s.vel.x, s.vel.y, f.vel.z);
        f.node.Euler = new(0, 0, s.eulerZ);
        (f.chargeS, f.chargeX, f.chargeY, f.hp, f.scale) = (s.chargeS, s.chargeX, s.chargeY, s.hp, s.scale);
        f.Face(s.dirX > 0);
        (f.armor, f.attackFrame, f.blockGrabFrame, f.comboCount) = (s.armor, s.attackFrame, s.blockGrabFrame, s.comboCount);
        (f.invFrame, f.hurtFrame, f.prevState, f.rndID) = (s.invFrame, s.hurtFrame, s.prevState, s.rndID);
        (f.shakeDelay, f.shakeFrame, f.stateFrame, f.teamID) = (s.shakeDelay, s.shakeFrame, s.stateFrame, s.teamID);
        (f.techGrabFrame, f.aiDuck, f.aSyncDied, f.keepAlive) = (s.techGrabFrame, s.aiDuck != 0, s.hp <= 0, true);
    }

    /// <summary>Runs the state's script only for its hit and hurt boxes, as during hitstop.</summary>
    private static void PlaceBoxes(Player f)
    {
        foreach (Box? box in (ReadOnlySpan<Box?>)[f.hitBox[0], f.hitBox[1], f.hurtBox[1]])
        {
            if (box == null) continue;
            box.Hide();
            box.startFrame = box.endFrame = 1;
        }
        FrameData.updateOnly = true;
        FrameData.doState(f);
        FrameData.updateOnly = false;
        f.snapPos();
    }

    // ---- Projectiles ----

    private GameObj[] ApplyThings()
    {
        var applied = new GameObj[Things];
        for (int i = 0; i < Things; i++)
        {
            if (!IsKnownThing(objList[i])) continue;
            Weapon thing = FindThing(objList[i]);
            if (!Exists(thing)) continue;
            Read(objList[i], thing);
            applied[i] = thing;
        }
        return applied;
    }

    private static Weapon FindThing(in SyncObj s)
    {
        string identity = s.objID.ToString(), name = TemplateOf(s);
        if (Find(identity, name) is Weapon known) return known;
        MakeRoom(identity);
        return (Weapon)Returning.Thing(name, identity, s.teamID, GameObj.getObj(Whole(s.targetID)));
    }

    private static void Read(in SyncObj s, Weapon w)
    {
        w.state = s.state;
        ReadHurt(w, s.hurtID0, s.hurtID1, s.hurtID2);
        w.targetID = Whole(s.targetID);
        w.Place = s.pos;
        w.vel = new(s.vel.x, s.vel.y, w.vel.z);
        w.tempVec = new(s.tempVec.x, s.tempVec.y, w.tempVec.z);
        w.node.Euler = new(0, 0, s.eulerZ);
        (w.attackFrame, w.endFrame, w.hp, w.walkSpeed) = (s.attackFrame, s.endFrame, s.hp, s.walkSpeed);
        w.Face(s.dirX > 0);
        (w.shakeFrame, w.stateFrame, w.teamID, w.keepAlive) = (s.shakeFrame, s.stateFrame, s.teamID, true);
    }

    internal static string TemplateOf(in SyncObj s) => s.prefabName.ToString() is var name && name == ShortName ? LongName : name;

    // ---- Identities: a record holds only their first letters ----

    private static string Whole(WireText<Letters.Of8> identity)
    {
        string text = identity.ToString();
        if (!identity.IsFull || GameObj.objectMap.ContainsKey(text)) return text;
        foreach ((string whole, GameObj obj) in GameObj.objectMap)
            if (Exists(obj) && whole.StartsWith(text, StringComparison.Ordinal)) return whole;
        return text;
    }

    /// <summary>The object of that template with this identity, or one whose identity begins with it.</summary>
    private static GameObj? Find(string identity, string name)
    {
        if (GameObj.objectMap.TryGetValue(identity, out GameObj? exact) && Exists(exact) && exact.node.Name == name) return exact;
        if (identity.Length < 8) return null;
        foreach ((string whole, GameObj obj) in GameObj.objectMap)
            if (Exists(obj) && !obj.keepAlive && obj.node.Name == name && whole.StartsWith(identity, StringComparison.Ordinal)) return obj;
        return null;
    }

    /// <summary>Of two objects with one identity the new one would be removed.</summary>
    private static void MakeRoom(string identity)
    {
        if (GameObj.objectMap.TryGetValue(identity, out GameObj? other) && Exists(other)) other.DestroyNow();
    }

    private static void ReadHurt(GameObj by, WireText<Letters.Of8> first, WireText<Letters.Of8> second, WireText<Letters.Of8> third)
    {
        by.hurtList.Clear();
        if (!first.IsEmpty) by.hurtList.Add(Whole(first));
        if (!second.IsEmpty) by.hurtList.Add(Whole(second));
        if (!third.IsEmpty) by.hurtList.Add(Whole(third));
    }

    // ---- Lists ----

    /// <summary>A full record may have left out a fifth fighter or an eleventh projectile, so the others stay.</summary>
    private static void KeepWhatDidNotFit<T>(List<T> list, GameObj[] applied) where T : GameObj
    {
        if (Array.IndexOf(applied, null) >= 0) return;
        foreach (T obj in list) obj.keepAlive = true;
    }

    /// <summary>The order of the lists decides who moves and hits first, so it must be the sender's.</summary>
    private static void Sort(GameObj[] fighters, GameObj[] things)
    {
        Arrange(GameObj.fighterList, fighters);
        Arrange(Weapon.list, things);
        Arrange(GameObj.objList, [.. fighters, .. things]);
        for (int i = 0; i < GameObj.objList.Count; i++) GameObj.objList[i].slot = i;
        Arrange(HitBox.list);
        Arrange(HurtBox.list);
    }

    /// <summary>Moves the objects of the record behind the others, in its order.</summary>
    private static void Arrange<T>(List<T> list, GameObj[] order) where T : GameObj
    {
        foreach (GameObj obj in order)
            if (obj is T one && list.Remove(one)) list.Add(one);
    }

    private static void Arrange<T>(List<T> boxes) where T : Box
    {
        T[] sorted = [.. boxes.OrderBy(static b => b.Owner.slot).ThenBy(static b => b.Number)];
        boxes.Clear();
        boxes.AddRange(sorted);
    }

    private static void EndForgotten<T>(List<T> list) where T : GameObj
    {
        for (int i = list.Count - 1; i >= 0; i--)
            if (i < list.Count && !list[i].keepAlive) list[i].DestroyNow();
    }
}
