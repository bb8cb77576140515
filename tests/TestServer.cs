namespace Strovia.Tests;

/// <summary>A mock server: answers requests by the end of their path. Unknown ones get no answer, as without a network.</summary>
internal sealed class TestServer : IHttp
{
    public readonly Dictionary<string, string> Texts = [];
    public readonly List<string> Calls = [];
    private string heldPath;
    private HttpAnswer heldAnswer;

    public HttpAnswer Send(HttpCall call)
    {
        var answer = new HttpAnswer();
        Calls.Add(call.Address);
        string path = call.Address.Split('?')[0];
        string known = Texts.Keys.FirstOrDefault(path.EndsWith);
        if (heldPath != null && path.EndsWith(heldPath)) (heldPath, heldAnswer) = (null, answer);
        else World.Post(() => answer.Complete(known == null ? 0 : 200, known == null ? "" : Texts[known], known == null ? "unreachable" : ""));
        return answer;
    }

    /// <summary>Holds back the next answer for this path until <see cref="Release"/>.</summary>
    public void Hold(string path) => heldPath = path;

    /// <param name="text">Null when it is lost.</param>
    public void Release(string text) => heldAnswer.Complete(text == null ? 0 : 200, text ?? "");
}
