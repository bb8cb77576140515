using System.Diagnostics;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Strovia.Tests;

/// <summary>For tests that look through tables and scripts: they name everything that is wrong, in words that help to mend it.</summary>
internal static class Lists
{
    [StackTraceHidden]
    public static void AssertNone(string problem, IEnumerable<string> found)
    {
        string[] all = [.. found.Distinct()];
        Assert.True(all.Length == 0, $"{problem}:\n  {string.Join("\n  ", all)}");
    }

    /// <summary>
    /// A file beside the test says what somebody has found right, in lines such as "button: what it does". Whoever changes something on purpose takes
    /// over the new one.
    /// </summary>
    [StackTraceHidden]
    public static void AssertAsBefore(string what, string name, IEnumerable<string> lines, [CallerFilePath] string test = "")
    {
        string file = Path.GetFullPath("../" + name, test), fresh = Path.Combine(Path.GetTempPath(), name);
        string[] known = File.ReadAllLines(file), now = [.. lines];
        File.WriteAllLines(fresh, now);
        AssertNone($"{what} otherwise than before. If all of it is right, {fresh} belongs in the place of {file}",
            known.Except(now).Select(static line => "before: " + line).Concat(now.Except(known).Select(static line => "now:    " + line))
                .OrderBy(static line => line[8..].Split(": ")[0], StringComparer.Ordinal));
    }

    /// <summary>"ST_ATTACK" for its number.</summary>
    public static string StateName(int state) => typeof(FightStates).GetFields(BindingFlags.Public | BindingFlags.Static)
        .FirstOrDefault(f => f.IsLiteral && f.Name[..3] is "ST_" or "AI_" && f.GetRawConstantValue() is int n && n == state)?.Name
            ?? $"{state}";
}
