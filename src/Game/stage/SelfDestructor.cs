namespace Strovia.Game.stage;

/// <summary>Ends its object after some game seconds.</summary>
public sealed class SelfDestructor : Component
{
    public float sec = 1;

    public override void OnStep()
    {
        sec -= StepSeconds;
        if (sec <= 0) Destroy(node);
    }
}
