namespace Strovia.Game.ui;

/// <summary>What the painter draws for a control.</summary>
public enum ControlKind
{
    /// <summary>Slanted plate with an inner line: panels, tags, small plates.</summary>
    Plate,
    /// <summary>Anything with a lip that can be pressed down: buttons, tiles, tabs.</summary>
    Button,
    /// <summary>A flat line of a list.</summary>
    Row,
    /// <summary>A line to type into.</summary>
    Field,
    Toggle,
    Slider,
    /// <summary>A slanted bar that is filled by its value.</summary>
    Meter,
    /// <summary>One cell for each point: chosen, added, taken away, free.</summary>
    CellMeter,
    /// <summary>A round meter that fills from below.</summary>
    RoundMeter,
    ScrollBar,
    /// <summary>The body of a fighter's card in the colour of its type.</summary>
    Card,
    /// <summary>Frame, rays and light around a portrait or another picture.</summary>
    PictureFrame,
    /// <summary>A window with a view of an arena; dark behind a padlock while it can't be used.</summary>
    PictureButton,
    /// <summary>Hexagon with the sign of a fighter type.</summary>
    TypeBadge,
    /// <summary>Disc, diamond, triangle, square or star in the colour of a team.</summary>
    TeamSign,
    /// <summary>Red disc: there is something new.</summary>
    NotificationBadge,
    /// <summary>Green disc with a tick, or with the text below it.</summary>
    RoundBadge,
    /// <summary>A button of the gamepad or a key.</summary>
    KeySign,
    SpeechBubble,
    /// <summary>A coloured stage with rays and dots behind a whole screen.</summary>
    Backdrop,
    /// <summary>Half a screen with rays, in the colour of a fighter type; its inner edge leans.</summary>
    HalfScreen,
    /// <summary>Darkness behind a question.</summary>
    Veil,
    /// <summary>Darkness and a padlock over something locked.</summary>
    Lock,
    /// <summary>The stripes of the transition between two screens.</summary>
    Curtain,
    /// <summary>Turns while the game is loading or waits for an answer.</summary>
    Spinner,
    /// <summary>Confetti falls in front of what lies below.</summary>
    Confetti,
    Rain,
    /// <summary>A white ring that can be laid around anything.</summary>
    Ring,
    /// <summary>A broad band with rays and stars behind huge words.</summary>
    HeadlineBand,
    /// <summary>A television set with an empty screen.</summary>
    Television,
    /// <summary>Points down at something.</summary>
    Arrow,
    /// <summary>Darkness that fades downward.</summary>
    Shade,
    /// <summary>Draws nothing: only the focus ring shows where it is.</summary>
    None,
}
