#pragma warning disable CS8981 // its name is older than the rule
namespace Strovia.Game.ui;

/// <summary>Hides its object where people fight each other or side by side.</summary>
public sealed class hideWhenOnline : Component
{
    public override void OnStart() => node.Active &= !Global.isPVP && !Global.isCoop;
}
