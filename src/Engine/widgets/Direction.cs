namespace Strovia.Engine;

public enum Direction { Up, Down, Left, Right }
