namespace Strovia.Engine;

/// <summary>Opacity and usability of everything below a node.</summary>
public sealed class CanvasGroup : Component
{
    public float Alpha = 1;
    public bool Interactable = true, BlocksPointer = true;
}
