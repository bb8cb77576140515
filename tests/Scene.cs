using Strovia.Game.ui;

namespace Strovia.Tests;

/// <summary>For the failures of tests that waited in vain: the open screens, the question on top, and the last error in the log.</summary>
internal static class Scene
{
    public static string Description => string.Join(". ", new[]
    {
        "Open: " + string.Join(", ", World.Roots.Where(static root => root.IsShown).Select(static root => root.Name)),
        World.Exists(uiFade.instance) ? "On the way to " + uiFade.sPrefab : "",
        uiPopup.Question is { } question ? $"He is asked: {question.Find("panel/txtBody")?.Get<Text>()?.Value}" : "",
        HLAuth.state == HLAuth.STATE.INIT ? "" : $"Account: {HLAuth.state}, server: {HLServer.host}",
        Services.Log is TestSession { Errors: [.., var last] } ? "Last error: " + last : "",
    }.Where(static line => line != ""));
}
