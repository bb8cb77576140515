namespace Strovia.Desktop.Interface;

/// <summary>What a control shows besides its colour. Focused is where keys, gamepad or mouse are; chosen is the option taken.</summary>
[Flags]
internal enum ControlState { Normal = 0, Focused = 1, Pressed = 2, Chosen = 4, Disabled = 8 }
