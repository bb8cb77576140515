namespace Strovia.Game.ui;

/// <summary>Keeps the controls of a screen clear of the rounded corners and notches of very long displays.</summary>
public sealed class iPhoneXScaling : Component
{
    public override void OnEnable()
    {
        Vec2 screen = Services.Device.Screen;
        int width = (int)screen.x, height = (int)screen.y;
        bool isLong = height < width / 2 || width < height / 2;
        SetRect(Get<Rect>(), isLong ? 60 : 0, 0, isLong ? 60 : 0, isLong ? 30 : 0);
    }

    public static void SetRect(Rect rect, float left, float top, float right, float bottom) => rect?.SetOffsets(new(left, bottom), new(-right, -top));
}
