namespace Strovia.Tests.match;

/// <summary>Records the side effects of a match.</summary>
internal sealed class RecordingServices : IMatchServices
{
    public readonly List<string> OpenedScreens = [], LogLines = [];
    public readonly List<bool> ReportedWins = [];
    public int SaveCount, ScreenshotCount, FadeOutCount;

    public void SaveRecord(bool syncWithServer) => SaveCount++;
    public void TakeScreenshot(string name) => ScreenshotCount++;
    public void ReportResult(string matchId, bool hasWon) => ReportedWins.Add(hasWon);
    public void LeaveForScreen(string name) => OpenedScreens.Add(name);
    public void OpenScreen(string name) => OpenedScreens.Add(name);
    public void LeaveMatch() => OpenedScreens.Add("left");
    public void FadeOutAndIn() => FadeOutCount++;
    public void FadeIn() { }
    public Guid CreateId() => Guid.Empty;
    public void Log(string line) => LogLines.Add(line);
}
