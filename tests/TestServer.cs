namespace Strovia.Tests;

/// <summary>Answers each request with the text for the end of its path. Whatever it doesn't know gets no answer at all.</summary>
internal sealed class TestServer : IHttp
{
    public readonly Dictionary<string, string> Texts = [];
    public readonly List<string> Asked = [];
    private string held;
    private HttpAnswer waiting;

    public HttpAnswer Send(HttpCall call)
    {
        var answer = new HttpAnswer();
        Asked.Add(call.Address);
        string path = call.Address.Split('?')[0];
        string known = Texts.Keys.FirstOrDefault(path.EndsWith);
        if (held != null && path.EndsWith(held)) (held, waiting) = (null, answer);
        else World.Post(() => answer.Complete(known == null ? 0 : 200, known == null ? "" : Texts[known], known == null ? "unreachable" : ""));
        return answer;
    }

    /// <summary>The next answer for this path is on its way until <see cref="Release"/>.</summary>
    public void Hold(string path) => held = path;

    /// <param name="text">Null when it is lost.</param>
    public void Release(string text) => waiting.Complete(text == null ? 0 : 200, text ?? "");
}
