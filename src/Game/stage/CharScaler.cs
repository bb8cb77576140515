namespace Strovia.Game.stage;

/// <summary>The size of a fighter on the doors before a fight, where those who are very large or small would look out of place.</summary>
public sealed class CharScaler : Component
{
    public float vsScale;

    /// <summary>He stands on a door.</summary>
    public void FitDoor() => node.LocalScale = vsScale * (node.LocalScale.x > 0 ? GameObj.rightVec : GameObj.leftVec);
}
