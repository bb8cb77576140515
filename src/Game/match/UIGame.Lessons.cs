using System.Numerics;

namespace Strovia.Game.match;

/// <summary>
/// The first fights say how to move, strike and jump, one after the other, each until the player has done it. They begin with the entrance,
/// when nobody can be hurt yet. When he has lost his fighter and has others, they say how to go on.
/// </summary>
public partial class UIGame
{
    private static readonly string[] lessons = [.. MoveKeys.Basics.Select(basic => "lessons/" + basic.Name)];

    /// <summary>The first that he hasn't followed yet.</summary>
    private static int Lesson => BitOperations.TrailingZeroCount(~Global.Device.knownMoves);

    private void ShowLessons(Player? me)
    {
        bool isFighting = uiFrameManager.state == uiFrameManager.ST_GAME, isUp = Exists(me) && me.hp > 0;
        HolCtrl? own = isUp && me is { isAI: false } && (isFighting || uiFrameManager.state == uiFrameManager.ST_READY) ? me.ctrl : null;
        if (own != null && HasDone(Lesson, own)) Global.Device.knownMoves |= 1 << Lesson;
        for (int i = 0; i < lessons.Length; i++) Show(lessons[i], own != null && i == Lesson);
        Show("lessonTouch", own != null && Lesson == 0 && HolCtrlUI.isScreenToched && !HolCtrlUI.WantsTouchPad);
        Show("lessonFriend", Global.isTraining && isFighting && Lesson >= lessons.Length && Services.Input.Last(1) == DeviceKind.None);
        Show("lessonSwap", isFighting && !isUp && HasAllies && !HolCtrlUI.WantsTouchPad);
    }

    private static bool HasDone(int lesson, HolCtrl own) => lesson switch
    {
        0 => own.kLeft > 0 || own.kRight > 0,
        1 => own.btnA > 0,
        2 => own.btnB > 0,
        _ => false,
    };
}
