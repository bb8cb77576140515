namespace Strovia.Engine;

/// <summary>Brings typed characters to the selected text field.</summary>
internal static class Typing
{
    public static void Frame()
    {
        string typed = Services.Input.Typed;
        if (typed.Length > 0 && !Canvas.IsInputTaken && Selection.Current?.Get<TextField>() is { IsInteractable: true } field) field.Type(typed);
    }
}
