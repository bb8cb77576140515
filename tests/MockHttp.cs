namespace Strovia.Tests;

/// <summary>A mock server: answers requests by the end of their path. Unknown ones get no answer, as without a network.</summary>
internal sealed class MockHttp : IHttp
{
    public readonly Dictionary<string, string> AnswerTexts = [];
    public readonly List<string> RequestedAddresses = [];
    private string heldPath;
    private HttpAnswer heldAnswer;

    public HttpAnswer Send(HttpCall call)
    {
        var answer = new HttpAnswer();
        RequestedAddresses.Add(call.Address);
        string path = call.Address.Split('?')[0];
        string key = AnswerTexts.Keys.FirstOrDefault(path.EndsWith);
        if (heldPath != null && path.EndsWith(heldPath)) (heldPath, heldAnswer) = (null, answer);
        else World.Post(() => answer.Complete(key == null ? 0 : 200, key == null ? "" : AnswerTexts[key], key == null ? "unreachable" : ""));
        return answer;
    }

    /// <summary>Holds back the next answer for this path until <see cref="ReleaseAnswer"/>.</summary>
    public void HoldAnswer(string path) => heldPath = path;

    /// <param name="text">Null when it is lost.</param>
    public void ReleaseAnswer(string text) => heldAnswer.Complete(text == null ? 0 : 200, text ?? "");
}
