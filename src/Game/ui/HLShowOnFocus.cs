namespace Strovia.Game.ui;

/// <summary>Marks the buttons of a list that only show something: keys and gamepad press them by going there.</summary>
public sealed class HLShowOnFocus : Component;
