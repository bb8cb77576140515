namespace Strovia.Game.economy;

/// <summary>Shows one of its children, chosen at random.</summary>
public sealed class RandomAdActivator : Component
{
    public override void OnStart()
    {
        foreach (Node child in node.Children) child.Active = false;
        if (node.Children.Count > 0) node.Children[Common.RndReal(node.Children.Count)].Active = true;
    }
}
