using System.Diagnostics;
using System.Reflection;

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

    /// <summary>"ST_ATTACK" for its number.</summary>
    public static string StateName(int state) => typeof(FightStates).GetFields(BindingFlags.Public | BindingFlags.Static)
        .FirstOrDefault(f => f.IsLiteral && f.Name.StartsWith("ST_", StringComparison.Ordinal) && f.GetRawConstantValue() is int n && n == state)?.Name
            ?? $"{state}";
}
