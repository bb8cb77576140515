namespace Strovia.Game.match;

public partial class UIGame
{
    public static UIGame instance;

    public static void initSpawns() => throw new NotImplementedException();
}
