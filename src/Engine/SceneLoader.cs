using System.Collections;

namespace Strovia.Engine;

/// <summary>Builds a scene while the current one still runs, and adds it to the world once <see cref="CanEnter"/> is set.</summary>
public sealed class SceneLoader
{
    private const float BuiltProgress = .9f;
    private readonly string templateName;

    /// <param name="templateName">Template of the scene's root.</param>
    /// <param name="owner">The component that waits for it: when that is gone, loading is cancelled.</param>
    public SceneLoader(string templateName, Component owner)
    {
        this.templateName = templateName;
        World.StartCoroutine(owner, BuildAndEnter());
    }

    public bool CanEnter { get; set; }
    /// <summary>0 to 1.</summary>
    public float Progress { get; private set; }
    public bool IsDone => Progress == 1;

    private IEnumerator BuildAndEnter()
    {
        yield return null;
        Node scene = Templates.Find(templateName)!.Build();
        Progress = BuiltProgress;
        yield return Wait.Until(() => CanEnter);
        World.Add(scene);
        yield return null;
        Progress = 1;
    }
}
