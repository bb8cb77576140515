using System.Reflection;
using System.Runtime.CompilerServices;
using System.Security;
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
        HashSet<Type> kinds = [];
        foreach (MethodBase method in Called(part.ManifestModule))
        {
            Prepare(method);
            if (method.DeclaringType is { IsGenericType: true } kind && kind.GenericTypeArguments.Any(static type => type.IsValueType) && kinds.Add(kind))
                foreach (MethodInfo helper in kind.GetMethods(Own & ~BindingFlags.Public))
                    if (!helper.Name.Contains('.')) Prepare(helper);
        }
    }

    /// <summary>
    /// What a part calls elsewhere. Lists of numbers and the like are there too: they are compiled for each kind of value. In code for any
    /// type, objects stand for it.
    /// </summary>
    private static IEnumerable<MethodBase> Called(Module part)
    {
        const int References = 0x0A000000, Instances = 0x2B000000;
        Type[] any = [.. Enumerable.Repeat(typeof(object), 8)];
        foreach (int table in (int[])[References, Instances])
            for (int row = 1; ; row++)
            {
                MemberInfo? member = null;
                try
                {
                    member = part.ResolveMember(table + row, any, any);
                }
                catch (ArgumentOutOfRangeException)
                {
                    break;
                }
                catch (Exception e) when (e is ArgumentException or TypeLoadException or BadImageFormatException or MissingMemberException or IOException
                    or VerificationException)
                {
                    // Not for objects.
                }
                if (member is MethodBase { ContainsGenericParameters: false } method) yield return method;
            }
    }

    private static void Prepare(MethodBase method)
    {
        if (method.IsAbstract || method.ContainsGenericParameters || method.DeclaringType is not { IsArray: false } owner) return;
        Type[] types = [.. owner.GenericTypeArguments, .. method.IsGenericMethod ? method.GetGenericArguments() : []];
        RuntimeHelpers.PrepareMethod(method.MethodHandle, [.. types.Select(static type => type.TypeHandle)]);
    }
}
