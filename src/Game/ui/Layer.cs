namespace Strovia.Game.ui;

/// <summary>The layer of a screen, which sets its drawing order. Of two screens on the same layer, the one shown last lies on top.</summary>
public enum Layer
{
    /// <summary>A full screen: opening one closes the others.</summary>
    Screen = 0,
    /// <summary>A picture over the arena that takes no input.</summary>
    Overlay = 1,
    /// <summary>Opened from a screen or a fight, which waits below until it is closed: shops, upgrades, charts, doors.</summary>
    SideScreen = 200,
    /// <summary>Covers the others until the first of them is ready.</summary>
    Startup = 400,
    Popup = 500,
    Loading = 900,
    Curtain = 1000,
}
