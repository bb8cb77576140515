namespace Strovia.Game.match;

/// <summary>
/// The first fights say how to move, strike and jump, each until the player has done it once. When he has lost his fighter and has others,
/// they say how to go on.
/// </summary>
public partial class UIGame
{
    private static readonly string[] lessons = [.. MoveKeys.Basics.Select(basic => "lessons/" + basic.Name)];

    private static void Learn(int move, bool isDone)
    {
        if (isDone) Global.Device.knownMoves |= 1 << move;
    }

    private void ShowLessons(Player me)
    {
        bool isFighting = uiFrameManager.state == uiFrameManager.ST_GAME, isUp = Exists(me) && me.hp > 0;
        HolCtrl? own = isUp && !me.isAI ? me.ctrl : null;
        if (isFighting && own != null)
        {
            Learn(0, own.kLeft > 0 || own.kRight > 0);
            Learn(1, own.btnA > 0);
            Learn(2, own.btnB > 0);
        }
        for (int i = 0; i < lessons.Length; i++) Show(lessons[i], isFighting && own != null && (Global.Device.knownMoves & 1 << i) == 0);
        Show("lessonSwap", isFighting && !isUp && HasAllies && !HolCtrlUI.WantsTouchPad);
    }
}
