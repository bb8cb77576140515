using System.Reflection;
using System.Runtime.CompilerServices;
using Strovia.Game.fight;

namespace Strovia.Desktop;

/// <summary>
/// A method is compiled when it is first called. Those that a fight begins with would hold up its first pictures for a fifth of a second,
/// so another thread compiles all of them while the game starts: first those that draw, which the window waits for.
/// </summary>
internal static class Rehearsal
{
    private const BindingFlags Own = BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    public static void Begin() => Task.Run(static () =>
    {
        IEnumerable<Type> types = typeof(Rehearsal).Assembly.GetTypes().Concat(typeof(Player).Assembly.GetTypes());
        foreach (MethodBase method in types.Where(static type => !type.ContainsGenericParameters).SelectMany(static type =>
            type.GetMembers(Own)).OfType<MethodBase>())
            if (!method.ContainsGenericParameters && method.GetMethodBody() != null) RuntimeHelpers.PrepareMethod(method.MethodHandle);
    });
}
