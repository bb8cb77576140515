namespace Strovia.Engine;

/// <summary>
/// Where typed characters go: to the field that was pressed, or to a keypad in the top modal. Meanwhile keys only write.
/// </summary>
public static class Typing
{
    private static TextField? written;
    private static string before = "";
    private static bool hasWritten;

    /// <summary>The field that is written into. To be selected isn't enough.</summary>
    public static TextField? Field => World.Exists(written) && written.node.ActiveInTree ? written : null;

    /// <summary>Keys are text now, not commands.</summary>
    public static bool IsOn => hasWritten || Field != null;

    internal static void Begin(TextField into)
    {
        if (into != Field) (written, before) = (into, into.Value);
    }

    internal static bool IsInto(TextField field) => written == field;

    /// <summary>Ends typing; the text stays.</summary>
    public static void End()
    {
        TextField? field = written;
        written = null;
        if (World.Exists(field)) field.End();
    }

    /// <summary>Ends typing and restores the text from before.</summary>
    public static void Cancel()
    {
        Field?.Value = before;
        written = null;
    }

    internal static void Reset() => (written, hasWritten) = (null, false);

    internal static void Frame()
    {
        string typed = Services.Input.Typed;
        hasWritten = false;
        if (typed.Length == 0 || Canvas.IsInputTaken) return;
        if (Field != null)
        {
            if (Field.IsInteractable) Field.Type(typed);
        }
        else if (Modal.Top?.node.Get<Keypad>() is { } pad)
            foreach (char sign in typed) hasWritten |= pad.Take(sign);
    }
}
