namespace Strovia.Tests;

/// <summary>Answers each request with the text for the end of its path. Whatever it doesn't know gets no answer at all.</summary>
internal sealed class TestServer : IHttp
{
    public readonly Dictionary<string, string> Texts = [];
    public readonly List<string> Asked = [];

    public HttpAnswer Send(HttpCall call)
    {
        var answer = new HttpAnswer();
        Asked.Add(call.Address);
        string path = call.Address.Split('?')[0];
        string known = Texts.Keys.FirstOrDefault(path.EndsWith);
        World.Post(() => answer.Complete(known == null ? 0 : 200, known == null ? "" : Texts[known], known == null ? "unreachable" : ""));
        return answer;
    }
}
