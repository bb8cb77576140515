using Strovia.Desktop.Arenas;
using Strovia.Desktop.Drawing;
using Strovia.Engine;
using Strovia.Game.ui;

namespace Strovia.Desktop;

/// <summary>Outlines in the team colours: in a crowd, and in a duel if a fighter is hard to tell from the arena.</summary>
internal sealed partial class WorldPainter
{
    /// <summary>The share of a fighter's colours that may resemble those behind him.</summary>
    private const float MaxColourOverlap = .12f;

    private bool hasFighterOutlines;

    private bool NeedsFighterOutlines(BakedBackdrop? scenery)
    {
        if (FigureArranger.IsGroupFight || scenery == null) return FigureArranger.IsGroupFight;
        if (scenery.Backdrop.NeedsFighterOutlines) return true;
        foreach (Actor actor in figureArranger.Fighters)
            if (RequestBakedFigure(actor.Figure.Id) is { } bakedFigure
                && bakedFigure.ClothingColours.GetOverlap(scenery.Colours) > MaxColourOverlap) return true;
        return false;
    }

    /// <summary>In a crowd the outline of the player's own fighter pulses between white and a light shade of the team colour.</summary>
    private Rgba? GetOutlineColour(Actor actor)
    {
        const float minWhiteness = .6f, maxWhiteness = 1, pulsesPerSecond = 1.1f;
        if (!hasFighterOutlines || actor.Fighter is not { } fighter) return null;
        Rgba teamColour = TeamSigns.ColourOf(fighter.teamID);
        return actor != figureArranger.LocalPlayer ? teamColour
            : Rgba.Lerp(teamColour, Rgba.White, Shapes.Lerp(minWhiteness, maxWhiteness,
                .5f + .5f * Shapes.SinDegrees((float)(World.SteppedSeconds * pulsesPerSecond % 1 * 360))));
    }
}
