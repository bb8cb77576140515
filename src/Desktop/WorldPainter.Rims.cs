using Strovia.Desktop.Arenas;
using Strovia.Desktop.Drawing;
using Strovia.Engine;
using Strovia.Game.ui;

namespace Strovia.Desktop;

/// <summary>Rims in the colours of the teams: in a crowd, and in a duel of which somebody is lost before the arena.</summary>
internal sealed partial class WorldPainter
{
    /// <summary>So much of a fighter may look like what is behind him.</summary>
    private const float MostLost = .12f;

    private bool hasRims;

    private bool NeedsRims(BakedBackdrop? scenery)
    {
        if (Cast.IsCrowd || scenery == null) return Cast.IsCrowd;
        if (scenery.Backdrop.HidesFighters) return true;
        foreach (Actor actor in cast.Fighters)
            if (FindFigure(actor.Figure.Id) is { } baked && baked.Colours.LostIn(scenery.Colours) > MostLost) return true;
        return false;
    }

    /// <summary>In a crowd the player's own goes to and fro between white and a light shade of his team's colour: the eye finds what moves.</summary>
    private Rgba? RimOf(Actor actor)
    {
        const float least = .6f, most = 1, beats = 1.1f;
        if (!hasRims || actor.Fighter is not { } fighter) return null;
        Rgba team = TeamSigns.ColourOf(fighter.teamID);
        return actor != cast.Own ? team
            : Rgba.Lerp(team, Rgba.White, Forms.Blend(least, most, .5f + .5f * Forms.Sin((float)(World.GameSeconds * beats % 1 * 360))));
    }
}
