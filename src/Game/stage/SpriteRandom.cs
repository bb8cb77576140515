namespace Strovia.Game.stage;

/// <summary>Shows one of several pictures, another each time.</summary>
public sealed class SpriteRandom : Component
{
    public Sprite[] list = [];

    public override void OnStart() => Get<SpriteRenderer>().Sprite = list[Dice.Pictures.Next(list.Length)];
}
