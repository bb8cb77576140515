using System.Collections;

namespace Strovia.Game.core;

public partial class Global
{
    public static string ExperimentName => throw new NotImplementedException();
    public static void LogAnalytics(string eventName, Dictionary<string, object> eventData = null) => throw new NotImplementedException();
    public static IEnumerator coLogAnalytics(string eventName, Dictionary<string, object> eventData) => throw new NotImplementedException();
    public static void HLCounterLog(string eventName) => throw new NotImplementedException();
    public static void LogException(string exception) => throw new NotImplementedException();
    public static void LogException(Exception exception) => throw new NotImplementedException();
}
