using System.Globalization;

namespace Strovia.Game.core;

/// <summary>
/// Loads and saves the player's progress. What belongs to the account lies in the save store, which the server has a copy of; what
/// belongs to this device lies in the preferences.
/// </summary>
public partial class Global
{
    private const int RecordVersion = 2;
    private const string TimeFormat = "yyyy-MM-ddTHH:mm:ssZ";

    /// <summary>What is read back of a saved fighter; the roster knows the rest.</summary>
    private sealed record SavedFighter(int lv, float xp, int[] stats);

    public static void SavePlayerPrefs() => Services.Prefs.Flush();

    // ---- Load ----

    public static void loadRecord() => loadRecord(HLAuth.uid(), false);

    /// <summary>
    /// Merges an account's record into the session: higher levels and unlocks win, what isn't stored stays. Reset the session before
    /// loading another account.
    /// </summary>
    public static void loadRecord(string uid, bool sync)
    {
        LoadDevice();
        LoadArcade(uid);
        LoadAccount(uid);
        bool isStored = FileBasedPrefs.GetIntMax(uid, "v", 0) != 0 && FileBasedPrefs.GetString(uid, "uid") != "";
        if (sync && (isStored || FileBasedPrefs.WasDamaged(uid))) SyncRecord(uid, () => { });
        if (isArcade) diffID = uiArcade.diffID;
        ShowRecord();
    }

    private static void ShowRecord()
    {
        uiTitle.UpdateDisplay();
        if (Exists(uiAccounts.instance)) uiAccounts.UpdateDisplay();
    }

    private static void LoadName(string uid)
    {
        playerName = FileBasedPrefs.GetString(uid, "playerName", playerName);
        if (string.IsNullOrEmpty(playerName)) playerName = HLAuth.getPlayerName(HLAuth.uid());
        HLAuth.renameAccount(uid, playerName);
    }

    private static void LoadDevice()
    {
        IPrefs prefs = Services.Prefs;
        musicVolume = prefs.Float("musicVolume", musicVolume);
        sfxVolume = prefs.Float("soundVolume", sfxVolume);
        isGamepadNeutral = Flag("isGamepadNeutral", isGamepadNeutral);
        gamepadLayout = prefs.Int("gamepadLayout", 1);
        gamepadABXYBAYX = prefs.Int("gamepadABXYBAYX", 2);
        hasMusic = Flag("hasMusic", hasMusic);
        hasSound = Flag("hasSound", hasSound);
        btnStyle = prefs.Int("btnStyle", 1);
        btnSize = Math.Max(1, prefs.Float("btnSize", 1));
        btnLayout = prefs.Int("btnLayout", 1);
        qualityLevel = prefs.Int("qualityLevel", 60);
        uiWorldMap.selectedStageID = prefs.Int("selectedStageID", 1);
        uiTeamSelect.viewCount = prefs.Int("uiTeamSelectCount");
        uiTeamStart.viewCount = prefs.Int("uiTeamStartCount");
        diffID = prefs.Int("diffID");
        uiTitle.selectedDiffID = prefs.Int("selectedDiffID");
        playCount = prefs.Int("playCount");
        for (int i = 0; i < strTeamSlot.Length; i++) strTeamSlot[i] = prefs.Text($"strTeamSlot{i}");
        string team = prefs.Text("teamListStory");
        if (team != "") teamListStory = [.. team.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)];
    }

    private static void LoadArcade(string uid)
    {
        IPrefs prefs = Services.Prefs;
        string run = uid + ":arcade";
        uiArcade.mySkinID = prefs.Text(run + "SkinID", uiArcade.mySkinID);
        uiArcade.diffID = prefs.Int(run + "DiffID", uiArcade.diffID);
        arcadeStageID = prefs.Int(run + "StageID", arcadeStageID);
        uiArcade.prizeCoinTotal = prefs.Int(run + "CoinTotal", uiArcade.prizeCoinTotal);
        uiArcade.isLocked = Flag(run + "Locked", uiArcade.isLocked);
        for (int i = 0; i < uiArcade.stats.Length; i++) uiArcade.stats[i] = prefs.Int($"{run}Stats{i}");
        uiArcadeBoost.list.Clear();
        for (int i = 0; i < uiArcadeBoost.Count; i++)
            if (Flag($"{run}Boost{i}", false)) uiArcadeBoost.list.Add(i);
        for (int i = 1; i < uiArcade.enemyList.Length; i++) uiArcade.enemyList[i] = prefs.Text($"{run}Enemy{i}", uiArcade.enemyList[i]);
        for (int i = 0; i < uiArcade.enemyChoice.Length; i++) uiArcade.enemyChoice[i] = prefs.Text($"{run}Choice{i}", uiArcade.enemyChoice[i]);
        uiArcade.mapList.Clear();
        for (int i = 0; i < uiArcade.enemyList.Length; i++)
            if (prefs.Int($"{run}Map{i}") is >= 0 and int map) uiArcade.mapList.Add(map);
        Services.Log.Line($"loadRecord arcadeSkin={uiArcade.mySkinID} arcadeBoost0={uiArcadeBoost.list.Contains(0)}");
    }

    private static void LoadAccount(string uid)
    {
        LoadName(uid);
        hasRated = FileBasedPrefs.GetBool(uid, "hasRated", hasRated);
        uiArcade.statsTotal = FileBasedPrefs.GetFloat(uid, "arcadeStatsTotal", uiArcade.statsTotal);
        acctLv = Math.Max(1, FileBasedPrefs.GetIntMax(uid, "acctLV", acctLv));      // older games began at 0
        acctXP = ReadXP(FileBasedPrefs.GetString(uid, "acctXP", "0"));
        coinsUsed = FileBasedPrefs.GetIntMax(uid, "coinsUsed", coinsUsed);
        coinsAdded = FileBasedPrefs.GetIntMax(uid, "coinsAdded", coinsAdded);
        gems_fake = Services.Prefs.Int(HLAuth.uid() + ":gems_fake", gems_fake);
        serverCoins = Services.Prefs.Int(HLAuth.uid() + ":offline_wallet.coins", serverCoins);
        for (int i = 0; i < unlockedStageID.Length; i++)
            unlockedStageID[i] = Math.Max(unlockedStageID[i], FileBasedPrefs.GetIntMax(uid, $"unlockedStageID_{i}", 0));
        LoadFighters(uid);
    }

    /// <summary>Records of devices that write decimal commas are still about.</summary>
    private static float ReadXP(string text) =>
        float.TryParse(text.Count(c => c == ',') == 1 ? text.Replace(',', '.') : text, NumberStyles.Float, CultureInfo.InvariantCulture, out float xp)
            && float.IsFinite(xp) ? xp : 0;

    private static void LoadFighters(string uid)
    {
        charList = FileBasedPrefs.GetObject(uid, "charList", charList);
        skinList = FileBasedPrefs.GetObject(uid, "skinList", skinList);
        foreach ((string name, SavedFighter saved) in FileBasedPrefs.GetObject<Dictionary<string, SavedFighter>>(uid, "MyCharRecords", []))
        {
            if (!MyCharRecords.TryGetValue(name, out CharInfo info)) MyCharRecords[name] = info = new CharInfo(name);
            info.lv = Math.Max(info.lv, saved.lv);
            info.xp = Math.Max(info.xp, saved.xp);
            if (saved.stats?.Length == info.stats.Length) saved.stats.CopyTo(info.stats, 0);
        }
    }

    // ---- Save ----

    public static void saveRecord(bool sync) => saveRecord(HLAuth.uid(), sync);

    /// <summary>Writes the session as an account's record. When it returns, the record is on the disk.</summary>
    public static void saveRecord(string uid, bool sync)
    {
        SaveDevice();
        SaveArcade(uid);
        SaveAccount(uid);
        SaveFighters(uid);
        FileBasedPrefs.Save(uid);
        SavePlayerPrefs();
        if (sync) SyncRecord(uid, () => Services.Log.Line("saveRecord syncRecord FAILED !!!!! "));
    }

    private static void SaveDevice()
    {
        IPrefs prefs = Services.Prefs;
        prefs.Set("musicVolume", musicVolume);
        prefs.Set("soundVolume", sfxVolume);
        SetFlag("isGamepadNeutral", isGamepadNeutral);
        prefs.Set("gamepadLayout", gamepadLayout);
        prefs.Set("gamepadABXYBAYX", gamepadABXYBAYX);
        SetFlag("hasMusic", hasMusic);
        SetFlag("hasSound", hasSound);
        prefs.Set("btnStyle", btnStyle);
        prefs.Set("btnSize", btnSize);
        prefs.Set("btnLayout", btnLayout);
        prefs.Set("qualityLevel", qualityLevel);
        prefs.Set("selectedStageID", uiWorldMap.selectedStageID);
        prefs.Set("uiTeamSelectCount", uiTeamSelect.viewCount);
        prefs.Set("uiTeamStartCount", uiTeamStart.viewCount);
        prefs.Set("diffID", diffID);
        prefs.Set("selectedDiffID", uiTitle.selectedDiffID);
        prefs.Set("playCount", playCount);
        for (int i = 0; i < strTeamSlot.Length; i++) prefs.Set($"strTeamSlot{i}", strTeamSlot[i]);
        if (teamListStory.Count > 0) prefs.Set("teamListStory", string.Join(", ", teamListStory));
    }

    private static void SaveArcade(string uid)
    {
        IPrefs prefs = Services.Prefs;
        string run = uid + ":arcade";
        prefs.Set(run + "SkinID", uiArcade.mySkinID);
        prefs.Set(run + "DiffID", uiArcade.diffID);
        prefs.Set(run + "StageID", arcadeStageID);
        prefs.Set(run + "CoinTotal", uiArcade.prizeCoinTotal);
        SetFlag(run + "Locked", uiArcade.isLocked);
        FileBasedPrefs.SetFloat(uid, "arcadeStatsTotal", uiArcade.statsTotal);
        for (int i = 0; i < uiArcade.stats.Length; i++) prefs.Set($"{run}Stats{i}", uiArcade.stats[i]);
        for (int i = 0; i < uiArcadeBoost.Count; i++) SetFlag($"{run}Boost{i}", uiArcadeBoost.list.Contains(i));
        for (int i = 1; i < uiArcade.enemyList.Length; i++) prefs.Set($"{run}Enemy{i}", uiArcade.enemyList[i]);
        for (int i = 0; i < uiArcade.enemyChoice.Length; i++) prefs.Set($"{run}Choice{i}", uiArcade.enemyChoice[i]);
        for (int i = 0; i < uiArcade.enemyList.Length; i++) prefs.Set($"{run}Map{i}", i < uiArcade.mapList.Count ? uiArcade.mapList[i] : -1);
        Services.Log.Line($"saveRecord arcadeSkinID={uiArcade.mySkinID} arcadeStageID={arcadeStageID}");
        SaveEquipment();
    }

    /// <summary>
    /// What fighters and the arcade run wear. Every wallet puts it on them again, so it is kept as soon as it changes; before the first
    /// wallet everybody is still without.
    /// </summary>
    public static void SaveEquipment()
    {
        if (!HLServer.gotServerWallet) return;
        for (int i = 0; i < uiArcade.itemList.Length; i++) Services.Prefs.Set($"arcadeItem{i}", uiArcade.itemList[i]?.fullName ?? "");
        Services.Prefs.Set("equipList", CharInfo.GetEquipStr());
    }

    private static void SaveAccount(string uid)
    {
        int installID = FileBasedPrefs.GetIntMax(uid, "myInstallID", 0);
        FileBasedPrefs.SetIntMax(uid, "v", RecordVersion);
        FileBasedPrefs.SetString(uid, "version", Services.Device.AppVersion);
        FileBasedPrefs.SetString(uid, "uid", uid);
        FileBasedPrefs.SetString(uid, "playerName", playerName);
        if (StampFirst(uid, "playerName")) Services.Log.Line("playerName_setTime: " + playerName);
        FileBasedPrefs.SetBool(uid, "hasRated", hasRated);
        FileBasedPrefs.SetIntMax(uid, "myInstallID", installID != 0 ? installID : 1 + Common.RndReal(int.MaxValue - 1));
        FileBasedPrefs.SetIntMax(uid, "acctLV", acctLv);
        FileBasedPrefs.SetIntMax(uid, "coinsUsed", coinsUsed);
        FileBasedPrefs.SetIntMax(uid, "coinsAdded", coinsAdded);
        FileBasedPrefs.SetString(uid, "acctXP", acctXP.ToString(CultureInfo.InvariantCulture));
        StampFirst(uid, "acctXP");
        for (int i = 0; i < unlockedStageID.Length; i++) FileBasedPrefs.SetIntMax(uid, $"unlockedStageID_{i}", unlockedStageID[i]);
    }

    private static void SaveFighters(string uid)
    {
        FileBasedPrefs.SetObject(uid, "charList", _charList);
        FileBasedPrefs.SetObject(uid, "skinList", skinList);
        FileBasedPrefs.SetObject(uid, "MyCharRecords", MyCharRecords.Where(r => IsTouched(r.Value)).ToDictionary());
        StampFirst(uid, "MyCharRecords_Obj");
        foreach ((string name, CharInfo info) in MyCharRecords)
            if (info.lv != 1) FileBasedPrefs.SetIntMax(uid, "MCR_" + name, info.lv);
    }

    private static bool IsTouched(CharInfo info) => info.lv != 1 || info.xp > 0 || Array.Exists(info.stats, s => s != 0);

    // ---- Times of change, which tell the server whose value is newer ----

    public static void StampTime(string key) =>
        FileBasedPrefs.SetString(HLAuth.uid(), key + "_setTime", Services.Device.UtcNow.ToString(TimeFormat, CultureInfo.InvariantCulture));

    /// <summary>A value that was never changed here is older than any other.</summary>
    private static bool StampFirst(string uid, string key)
    {
        if (FileBasedPrefs.HasKeyForString(uid, key + "_setTime")) return false;
        FileBasedPrefs.SetString(uid, key + "_setTime", DateTime.MinValue.ToString(TimeFormat, CultureInfo.InvariantCulture));
        return true;
    }

    // ---- Server, flags, reset ----

    /// <summary>Exchanges the record with the server, and takes over what came back.</summary>
    private static void SyncRecord(string uid, Action failed) => HLServer.syncRecord(uid, HLAuth.password(), true, false, isSuccess =>
    {
        if (uid != HLAuth.uid()) return;                    // another account plays by now
        if (isSuccess) TakeOver(uid);
        else failed();
    });

    /// <summary>The player has gone on meanwhile: what he chose on this device, his arcade run and his coins are newer than any answer.</summary>
    private static void TakeOver(string uid)
    {
        (int used, int added) = (coinsUsed, coinsAdded);
        LoadAccount(uid);
        (coinsUsed, coinsAdded) = (Math.Max(used, coinsUsed), Math.Max(added, coinsAdded));
        ShowRecord();
    }

    private static bool Flag(string key, bool otherwise) => Services.Prefs.Int(key, otherwise ? 1 : 0) == 1;
    private static void SetFlag(string key, bool value) => Services.Prefs.Set(key, value ? 1 : 0);

    /// <summary>Makes the session that of a new account. Without <paramref name="doNotQuitApp"/> everything on the device is deleted and the game ends.</summary>
    public static void resetRecord(bool doNotQuitApp)
    {
        try
        {
            LogAnalytics("resetRecord");
            ResetSession();
            if (doNotQuitApp) return;
            Services.Prefs.DeleteAll();
            Services.Device.Quit();
        }
        catch (Exception e)
        {
            Services.Log.Error(e.ToString());
        }
    }

    private static void ResetSession()
    {
        MyCharRecords.Clear();
        _charList = [];
        skinList = [];
        teamListStory = [];
        teamListCoop = new string[4];
        teamListPVP = new string[3, 4];
        unlockedStageID = new int[7];
        playerName = "";
        acctLv = 1;
        acctXP = 0;
        uiWorldMap.selectedStageID = 1;
        serverCoins = 0;
        coinsAdded = 100;
        coinsUsed = 0;
        myELO = -1;
        hasSound = hasMusic = true;
        musicVolume = 0.7f;
        sfxVolume = 1;
        hasRated = false;
        btnStyle = btnLayout = 1;
        btnSize = 1;
        qualityLevel = 60;
    }
}
