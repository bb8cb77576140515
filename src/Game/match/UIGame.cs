namespace Strovia.Game.match;

/// <summary>The screen of a running fight.</summary>
public partial class UIGame : Component
{
    public override int StepOrder => 20;

    public override void OnCreate() => init();
}
