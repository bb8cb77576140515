namespace Strovia.Game.ai;

public partial class Placeholder
{

}
