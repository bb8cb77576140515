namespace Strovia.Game.fight;

/// <summary>The inputs of a fighter, in the order in which a device is read. The names are part of the network protocol.</summary>
public enum FighterInput : byte { kUp, kDown, kLeft, kRight, btnA, btnB, btnX, btnY, btnS }
