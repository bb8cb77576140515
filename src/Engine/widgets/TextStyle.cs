namespace Strovia.Engine;

/// <summary>
/// Kinds of lettering. Headlines, buttons and labels are set in the fat font, the first two in capitals; body texts in the round one,
/// plain ones without an outline.
/// </summary>
public enum TextStyle { Label, Button, Headline, Giant, Body, Plain }
