namespace Strovia.Game.movescripts;

public abstract partial class MoveScript
{

}
