using System.Numerics;
using Microsoft.Xna.Framework.Graphics;
using Strovia.Engine;
using Strovia.Game.core;
using Strovia.Game.frontend;
using Strovia.Game.match;
using Strovia.Game.ui;

namespace Strovia.Desktop.Interface;

/// <summary>Pictures come and go between two scenes, while nobody sees it.</summary>
internal sealed partial class InterfacePainter
{
    /// <summary>By this step the doors before a fight stand still.</summary>
    private const int DoorsAreClosed = 60;

    /// <summary>Words on a banner spring from this size to their own. Letters are painted for several sizes.</summary>
    private static readonly float[] pops = [1, 1.3f, 1.6f];

    /// <summary>What a fight will show suddenly, and large enough to hold up a picture: one is painted with each picture before it.</summary>
    private readonly Queue<Node> ahead = [];

    private uiFade? trimmed;
    private bool hasDoors, hasFight;

    /// <summary>
    /// Behind each closed curtain the pictures of old screens go, before those of the new one are made; between the rounds of a fight all
    /// stay. No curtain falls between the doors of a fight and the fight: what was painted on them goes as soon as they are open.
    /// </summary>
    /// <returns>One scene has just made way for another.</returns>
    public bool Trim()
    {
        bool hadDoors = hasDoors, hadFight = hasFight;
        hasDoors = World.Exists(uiVS.instance);
        hasFight = World.Exists(UIGame.instance) || (hasDoors && uiVS.instance.stateFrame >= DoorsAreClosed);
        if (hasFight && !hadFight) PrepareFight();
        if (hadDoors && !hasDoors) pictures.TrimLarge();
        if (uiFade.instance is not { IsClosed: true } closed || closed == trimmed) return false;
        trimmed = closed;
        if (hadFight && hasFight) return false;
        pictures.Trim();
        return true;
    }

    private void PrepareFight()
    {
        string[] rounds = Global.isArcade ? ["arcadeRound1", "arcadeRound2", "arcadeRound3"] : ["readyFight"];
        foreach (string name in (string[])[.. rounds, "uiKO", "uiSuperKO", "comboCounts"]) ahead.Enqueue(Templates.Load(name)!.Build());
    }

    /// <summary>Draws it far outside the window: only its pictures are made.</summary>
    private void DrawAhead(Node root, GraphicsDevice device)
    {
        const float FarAway = -20000;
        Canvas canvas = root.Get<Canvas>()!;
        Layout.PlaceAll(canvas);
        foreach (float pop in pops)
        {
            float scale = Layout.Scale * pop;
            DrawNode(root, new(new(scale, 0, 0, -scale, FarAway, 0), 1, false, IsAhead: true), device, canvas);
        }
    }
}
