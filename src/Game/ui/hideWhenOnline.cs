#pragma warning disable CS8981 // its name is older than the rule
namespace Strovia.Game.ui;

/// <summary>Hides its object in versus and co-op matches.</summary>
public sealed class hideWhenOnline : Component
{
    public override void OnStart() => node.Active &= !Global.isPVP && !Global.isCoop;
}
