namespace Strovia.Game.core;

public static partial class TextDB
{

}
