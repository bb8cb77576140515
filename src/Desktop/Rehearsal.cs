using System.Reflection;
using System.Runtime.CompilerServices;
using Strovia.Engine;
using Strovia.Game.account;
using Strovia.Game.fight;

namespace Strovia.Desktop;

/// <summary>
/// A method is compiled when it is first called. Those that the start and a fight begin with would hold up their first pictures for a fifth
/// of a second, so other threads compile all of them from the first moment on.
/// </summary>
internal static class Rehearsal
{
    private const BindingFlags Own = BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    public static void Begin()
    {
        Task.Run(Saving.Rehearse);
        foreach (Type part in (Type[])[typeof(World), typeof(Rehearsal), typeof(Player)]) Task.Run(() => Compile(part.Assembly));
    }

    private static void Compile(Assembly part)
    {
        foreach (MethodBase method in part.GetTypes().Where(static type => !type.ContainsGenericParameters).SelectMany(static type =>
            type.GetMembers(Own)).OfType<MethodBase>())
            if (!method.ContainsGenericParameters && method.GetMethodBody() != null) RuntimeHelpers.PrepareMethod(method.MethodHandle);
    }
}
