namespace Strovia.Game.fight;

/// <summary>The inputs of a fighter, in the order in which a device is read. The names are those that players send each other.</summary>
public enum FighterInput : byte { kUp, kDown, kLeft, kRight, btnA, btnB, btnX, btnY, btnS }
