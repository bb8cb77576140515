namespace Strovia.Game.core;

public static partial class FileBasedPrefs
{
    public static void SetString(string uid, string key, string value) => throw new NotImplementedException();
    public static string GetString(string uid, string key, string defaultValue = "") => throw new NotImplementedException();
    public static void SetIntMax(string uid, string key, int value) => throw new NotImplementedException();
    public static int GetIntMax(string uid, string key, int defaultValue = 0) => throw new NotImplementedException();
    public static void SetFloat(string uid, string key, float value) => throw new NotImplementedException();
    public static float GetFloat(string uid, string key, float defaultValue = 0) => throw new NotImplementedException();
    public static void SetBool(string uid, string key, bool value) => throw new NotImplementedException();
    public static bool GetBool(string uid, string key, bool defaultValue = false) => throw new NotImplementedException();
    public static bool HasKeyForString(string uid, string key) => throw new NotImplementedException();
    public static void SetObject(string uid, string key, object obj) => throw new NotImplementedException();
    public static T GetObject<T>(string uid, string key, T defaultObj) => throw new NotImplementedException();
    public static void Save(string uid) => throw new NotImplementedException();
}
