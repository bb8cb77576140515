namespace Strovia.Game.server;

public partial class ExperimentManager : Component
{
    public static string GetActiveExperimentKey(string prefix) => null;
    public static string GetVariant(string experiment, string otherwise) => otherwise;
    public static void TrackEvent(string experiment, string name, Dictionary<string, object> data) { }
}
