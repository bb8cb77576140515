namespace Strovia.Game.stage;

public static class ArenaGround
{
    public static void RegisterTemplates() { }
}
