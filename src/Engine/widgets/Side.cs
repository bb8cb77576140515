namespace Strovia.Engine;

public enum Side { Up, Down, Left, Right }
