using System.Globalization;

namespace Strovia.Game.fight;

/// <summary>A press (the game frame) or release (minus the frame of the press) of one input. Sent and stored as "btnA 1234", "kLeft -1230".</summary>
public readonly record struct InputEvent(FighterInput Input, int SignedFrame)
{
    private static readonly string[] inputNames = Enum.GetNames<FighterInput>();

    /// <summary>Such texts also come from other players, so anything else is refused.</summary>
    public static bool TryParse(ReadOnlySpan<char> text, out InputEvent inputEvent)
    {
        inputEvent = default;
        int spaceIndex = text.IndexOf(' ');
        if (spaceIndex < 0 || !int.TryParse(text[(spaceIndex + 1)..], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int signedFrame)
            || !Validator.IsValidCount(signedFrame))
            return false;
        for (int i = 0; i < inputNames.Length; i++)
        {
            if (!text[..spaceIndex].SequenceEqual(inputNames[i])) continue;
            inputEvent = new((FighterInput)i, signedFrame);
            return true;
        }
        return false;
    }

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{inputNames[(int)Input]} {SignedFrame}");
}
