namespace Strovia.Game.ui;

/// <summary>Keeps the controls of a screen clear of the rounded corners and notches of very long displays.</summary>
public sealed class iPhoneXScaling : Component
{
    private Vec2 fittedWindowSize;

    public override void OnEnable() => Fit(Services.Device.WindowSize);

    /// <summary>A window may change its shape while a screen is open.</summary>
    public override void OnFrame()
    {
        if (Services.Device.WindowSize != fittedWindowSize) Fit(Services.Device.WindowSize);
    }

    private void Fit(Vec2 windowSize)
    {
        fittedWindowSize = windowSize;
        int width = (int)windowSize.x, height = (int)windowSize.y;
        bool isLong = height < width / 2 || width < height / 2;
        SetRect(Get<Rect>(), isLong ? 60 : 0, 0, isLong ? 60 : 0, isLong ? 30 : 0);
    }

    public static void SetRect(Rect rect, float left, float top, float right, float bottom) =>
        rect?.SetOffsets(new(left, bottom), new(-right, -top));
}
