namespace Strovia.Game.fight;

public partial class FrameData
{

}
