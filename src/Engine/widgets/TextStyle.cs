namespace Strovia.Engine;

/// <summary>
/// Styles of text. Headlines, buttons and labels use the bold font, the first two in capitals; body texts use the round one, Plain without an
/// outline.
/// </summary>
public enum TextStyle { Label, Button, Headline, Giant, Body, Plain }
