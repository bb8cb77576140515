using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Strovia.Game.match;

/// <summary>A text of fixed size for network messages: the number of letters, then 32 bits for each. Longer texts are cut.</summary>
/// <typeparam name="TLetters">Storage for the letters, one of <see cref="Letters"/>.</typeparam>
public struct WireText<TLetters> where TLetters : unmanaged
{
    private int length;
    private TLetters letters;

    [UnscopedRef]
    private Span<int> Room => MemoryMarshal.CreateSpan(ref Unsafe.As<TLetters, int>(ref letters), Unsafe.SizeOf<TLetters>() / sizeof(int));

    public readonly bool IsEmpty => length <= 0;

    /// <summary>The text may have been cut.</summary>
    public readonly bool IsFull => length >= Unsafe.SizeOf<TLetters>() / sizeof(int);

    public static implicit operator WireText<TLetters>(string? text) => text.AsSpan();

    public static implicit operator WireText<TLetters>(ReadOnlySpan<char> text)
    {
        var made = new WireText<TLetters>();
        Span<int> room = made.Room;
        foreach (Rune letter in text.EnumerateRunes())
            if (made.length < room.Length) room[made.length++] = letter.Value;
        return made;
    }

    /// <summary>Other machines may have sent anything, so invalid letters are left out.</summary>
    public override string ToString()
    {
        if (IsEmpty) return "";
        var text = new StringBuilder();
        foreach (int letter in Room[..Math.Min(length, Room.Length)])
            if (Rune.TryCreate(letter, out Rune rune)) text.Append(rune);
        return text.ToString();
    }
}
