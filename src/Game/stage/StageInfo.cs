namespace Strovia.Game.stage;

public partial class StageInfo
{

}
