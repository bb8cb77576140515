namespace Strovia.Game.online;

public partial class Multi
{
    public static int getElo(int pid) => 0;
}
