using System.Runtime.CompilerServices;

namespace Strovia.Game.match;

/// <summary>The lengths of a <see cref="FixedString{TBuffer}"/>: identities have 8 letters, names of templates 16, teams 64.</summary>
public static class CodePointBuffer
{
    [InlineArray(8)]
    public struct Of8 { private int first; }

    [InlineArray(16)]
    public struct Of16 { private int first; }

    [InlineArray(64)]
    public struct Of64 { private int first; }
}
