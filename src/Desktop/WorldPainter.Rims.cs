using Strovia.Desktop.Arenas;
using Strovia.Desktop.Drawing;
using Strovia.Engine;
using Strovia.Game.fight;
using Strovia.Game.ui;

namespace Strovia.Desktop;

/// <summary>Rims in the colours of the teams: in a crowd, and in a duel of which somebody is lost before the arena.</summary>
internal sealed partial class WorldPainter
{
    /// <summary>So much of a fighter may look like what is behind him.</summary>
    private const float MostLost = .12f;

    private bool hasRims;

    private static bool IsCrowd => GameObj.fighterList.Count > 2;

    private bool NeedsRims(BakedBackdrop? scenery)
    {
        if (IsCrowd || scenery == null) return IsCrowd;
        if (scenery.Backdrop.HidesFighters) return true;
        foreach (GameObj fighter in GameObj.fighterList)
            if (FigureOf(fighter) is { } figure && FindFigure(figure.Id) is { } baked && baked.Colours.LostIn(scenery.Colours) > MostLost) return true;
        return false;
    }

    /// <summary>In a crowd the player's own goes to and fro between white and a light shade of his team's colour: the eye finds what moves.</summary>
    private Rgba? RimOf(Figure figure)
    {
        const float least = .6f, most = 1, beats = 1.1f;
        if (!hasRims || FighterOf(figure.node) is not { } fighter) return null;
        Rgba team = TeamSigns.ColourOf(fighter.teamID);
        return !IsCrowd || fighter != Player.GetMyPlayer() ? team
            : Rgba.Lerp(team, Rgba.White, Forms.Blend(least, most, .5f + .5f * Forms.Sin((float)(World.GameSeconds * beats % 1 * 360))));
    }
}
