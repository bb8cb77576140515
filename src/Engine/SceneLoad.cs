using System.Collections;

namespace Strovia.Engine;

/// <summary>A scene that is got ready behind the running one. It comes to life when it may, and not before.</summary>
public sealed class SceneLoad
{
    private const float Built = .9f;
    private readonly string template;

    /// <param name="template">What the scene begins with.</param>
    /// <param name="host">Whoever waits for it; without him it is given up.</param>
    public SceneLoad(string template, Component host)
    {
        this.template = template;
        World.StartRoutine(host, Run());
    }

    public bool MayEnter { get; set; }
    /// <summary>0 to 1.</summary>
    public float Progress { get; private set; }
    public bool Done => Progress == 1;

    private IEnumerator Run()
    {
        yield return null;
        Node scene = Templates.Load(template)!.Build();
        Progress = Built;
        yield return Wait.For(() => MayEnter);
        World.Add(scene);
        yield return null;
        Progress = 1;
    }
}
