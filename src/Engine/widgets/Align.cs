namespace Strovia.Engine;

public enum Align { Left, Center, Right }
