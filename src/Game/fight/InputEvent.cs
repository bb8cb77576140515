using System.Globalization;

namespace Strovia.Game.fight;

/// <summary>A press (the game frame) or release (minus the frame of the press) of one input. Sent and stored as "btnA 1234", "kLeft -1230".</summary>
public readonly record struct InputEvent(FighterInput Input, int Value)
{
    private static readonly string[] names = Enum.GetNames<FighterInput>();

    /// <summary>Such texts also come from other players, so anything else is refused.</summary>
    public static bool TryParse(ReadOnlySpan<char> text, out InputEvent parsed)
    {
        parsed = default;
        int space = text.IndexOf(' ');
        if (space < 0 || !int.TryParse(text[(space + 1)..], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int value)
            || !Validator.Count(value))
            return false;
        for (int i = 0; i < names.Length; i++)
        {
            if (!text[..space].SequenceEqual(names[i])) continue;
            parsed = new((FighterInput)i, value);
            return true;
        }
        return false;
    }

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{names[(int)Input]} {Value}");
}
