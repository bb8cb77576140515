namespace Strovia.Game.ai;

public sealed class A5Brain : SwiftBrain
{
    protected override int ChargedMove => 50;
    protected override bool OwnSpecial() => TimedSpecial(51);
}
