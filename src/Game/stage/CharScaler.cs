namespace Strovia.Game.stage;

/// <summary>Corrects the size of very large or small fighters on the doors that are shown before a fight.</summary>
public sealed class CharScaler : Component
{
    public float vsScale;

    /// <summary>Called when the fighter is shown on a door.</summary>
    public void FitToDoor() => node.LocalScale = vsScale * (node.LocalScale.x > 0 ? GameObj.rightVec : GameObj.leftVec);
}
