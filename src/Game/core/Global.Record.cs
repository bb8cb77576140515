namespace Strovia.Game.core;

public partial class Global
{
    public static void loadRecord() => throw new NotImplementedException();
    public static void loadRecord(string uid, bool sync) => throw new NotImplementedException();
    public static void saveRecord(bool sync) => throw new NotImplementedException();
    public static void saveRecord(string uid, bool sync) => throw new NotImplementedException();
    public static void SavePlayerPrefs() => Services.Prefs.Flush();
    public static void resetRecord(bool doNotQuitApp) => throw new NotImplementedException();
}
