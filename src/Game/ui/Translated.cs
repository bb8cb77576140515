namespace Strovia.Game.ui;

/// <summary>Reads the text of its node again when the player chooses another language, unless something else was written there since.</summary>
public sealed class Translated : Component
{
    public required string Term;

    private string? written;

    public override void OnEnable()
    {
        written ??= Get<Text>().Value;
        Services.Locale.Changed += Read;
        Read();
    }

    public override void OnDisable() => Services.Locale.Changed -= Read;

    private void Read()
    {
        Text text = Get<Text>();
        if (text.Value == written) text.Value = written = Kit.Say(Term);
    }
}
