using System.Reflection;

namespace Strovia.Game.fight;

/// <summary>The numbers of all states of fighters and projectiles; 0 is the state before the first.</summary>
internal static class KnownStates
{
    private static readonly int[] states = [0, .. GetConstants(typeof(FightStates)), .. GetConstants(typeof(Weapon)),
        .. Enumerable.Range(GameObj.ST_SPECIAL0, GameObj.ST_LOOKATENEMY - GameObj.ST_SPECIAL0)];

    public static bool Has(int state) => states.Contains(state);

    private static IEnumerable<int> GetConstants(Type type) =>
        type.GetFields(BindingFlags.Public | BindingFlags.Static | BindingFlags.DeclaredOnly)
            .Where(f => f.IsLiteral && f.FieldType == typeof(int))
            .Select(static f => (int)f.GetRawConstantValue()!);
}
