using Strovia.Engine;
using Strovia.Game.core;
using Strovia.Game.stage;

namespace Strovia.Desktop;

/// <summary>A fighter on the keyboard until matches can be played.</summary>
internal sealed class Demo : Component
{
    private static readonly string[] fighters = ["Shishima", "Steve", "McDoogle", "Charlotte", "Rusty", "Queen"];
    private float speed, height, clipTime;
    private string clip = "stand";
    private int fighter;

    public static void Begin()
    {
        World.Instantiate("stage1");
        var screen = new Node("demo");
        GameCamera.Build(screen);
        World.Add(screen);
        Node player = World.Instantiate("charShishima", null, new(-2, 0))!;
        player.Add<Demo>();
        World.Instantiate("charSteve", null, new(2, 0))!.LocalScale.x *= -1;
    }

    public override void OnStep()
    {
        IInput input = Services.Input;
        if (input.KeyPressed("Tab")) Get<Figure>().Id = fighters[fighter = (fighter + 1) % fighters.Length];
        float way = (input.Held(0, "RIGHT") ? 1 : 0) - (input.Held(0, "LEFT") ? 1 : 0);
        bool isStriking = clip is "punch" or "lowKick" or "uppercut" or "super" && clipTime < 1;
        if (!isStriking && input.Held(0, "A")) Play(input.Held(0, "DOWN") ? "lowKick" : input.Held(0, "UP") ? "uppercut" : "punch");
        else if (!isStriking && height == 0 && input.Held(0, "B")) { speed = .2f; Play("jump"); }
        else if (!isStriking && height == 0) Switch(way != 0 ? "walk" : input.Held(0, "DOWN") ? "crawl" : "stand");
        speed -= .009f;
        height = Math.Max(0, height + speed);
        if (height == 0) speed = 0;
        if (way != 0) node.LocalScale.x = Math.Abs(node.LocalScale.x) * way;
        node.LocalPosition = new(Math.Clamp(node.LocalPosition.x + way * .08f, -7.5f, 7.5f), height);
        clipTime += clip switch { "stand" => 1 / 60f, "jump" => 1 / 50f, "crawl" => 0, _ => 1 / 30f };
        if (clip is "walk" or "stand") clipTime %= 1;
        (Get<Animator>().Clip, Get<Animator>().Time) = (clip, Math.Min(clipTime, 1));
    }

    private void Switch(string to) { if (clip != to) Play(to); }
    private void Play(string to) => (clip, clipTime) = (to, 0);
}
