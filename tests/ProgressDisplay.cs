using Xunit.Sdk;

namespace Strovia.Tests;

/// <summary>Shows in the terminal how many tests are done, always on the same line. The tests' own output goes to the runner.</summary>
internal sealed class ProgressDisplay(IMessageSink innerSink, int testCount) : IMessageSink
{
    private readonly FileStream? terminal = Environment.GetEnvironmentVariable("STROVIA_TERMINAL") is { } file ? File.OpenWrite(file) : null;
    private int finishedCount;

    public bool OnMessage(IMessageSinkMessage message)
    {
        if (terminal != null && message is ITestCaseFinished)
        {
            finishedCount++;
            terminal.Write(System.Text.Encoding.ASCII.GetBytes($"\r\e[K{(finishedCount < testCount ? $"{finishedCount} of {testCount} done" : "")}\r"));
            terminal.Flush();
        }
        return innerSink.OnMessage(message);
    }
}
