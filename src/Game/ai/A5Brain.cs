namespace Strovia.Game.ai;

public sealed class A5Brain : SwiftBrain
{
    protected override int FullMeterMove => ST_A5FLASH;
    protected override bool UseOwnSpecial() => UsePeriodicSpecial(ST_A5HUNT);
}
