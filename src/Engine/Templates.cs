namespace Strovia.Engine;

/// <summary>A named kind of object (prefab): how to build it, and what must be known of it beforehand.</summary>
/// <param name="Build">Makes a new node with children and components, not yet in the scene.</param>
/// <param name="Scale">Scale of the template's own node.</param>
/// <param name="IsFightObject">It carries a fight object, so a spawn advances the spawner's random cursor.</param>
public sealed record Template(string Name, Func<Node> Build, Vec3 Scale, bool IsFightObject = false);

/// <summary>All templates by exact name: screens, fight objects, fighter visuals, effects, arenas.</summary>
public static class Templates
{
    private static readonly Dictionary<string, Template> templatesByName = new(StringComparer.Ordinal);

    public static IEnumerable<string> Names => templatesByName.Keys.Order(StringComparer.Ordinal);
    public static void Register(Template template) => templatesByName[template.Name] = template;
    public static void Register(string name, Func<Node> build) => Register(new Template(name, build, Vec3.One));
    public static bool Has(string? name) => name != null && templatesByName.ContainsKey(name);
    public static Template? Find(string? name) => name != null && templatesByName.TryGetValue(name, out Template? t) ? t : null;
}

public static partial class World
{
    /// <summary>Builds a template and adds it to the scene; its OnCreate callbacks run within this call. Null for an unknown name.</summary>
    public static Node? Instantiate(string? templateName, Node? parent = null, Vec3 position = default, float degrees = 0) =>
        Instantiate(Templates.Find(templateName), parent, position, degrees);

    public static Node? Instantiate(Template? template, Node? parent = null, Vec3 position = default, float degrees = 0)
    {
        if (template == null) return null;
        Node node = template.Build();
        node.Name = template.Name;
        node.LocalPosition = parent == null ? position : parent.ToLocal(position);
        node.LocalEuler = new(0, 0, degrees);
        return Add(node, parent);
    }
}
