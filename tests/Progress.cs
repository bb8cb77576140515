using Xunit.Sdk;

namespace Strovia.Tests;

/// <summary>Shows in the terminal how many tests are done, always on the same line. The tests' own output goes to the runner.</summary>
internal sealed class Progress(IMessageSink next, int total) : IMessageSink
{
    private readonly FileStream? terminal = Environment.GetEnvironmentVariable("STROVIA_TERMINAL") is { } file ? File.OpenWrite(file) : null;
    private int done;

    public bool OnMessage(IMessageSinkMessage message)
    {
        if (terminal != null && message is ITestCaseFinished)
        {
            done++;
            terminal.Write(System.Text.Encoding.ASCII.GetBytes($"\r\e[K{(done < total ? $"{done} of {total} done" : "")}\r"));
            terminal.Flush();
        }
        return next.OnMessage(message);
    }
}
