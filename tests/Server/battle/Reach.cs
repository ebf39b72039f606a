using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.CompilerServices;

namespace Quorvel.Tests;

/// <summary>
/// Follows the compiled program from the members of a type to everything that they may call, through all branches and all overrides. It misses calls
/// through interfaces, and calls of delegates that were created in code that it doesn't reach.
/// </summary>
internal sealed class Reach(Type self)
{
    private static readonly Dictionary<short, OpCode> codes = typeof(OpCodes).GetFields(BindingFlags.Public | BindingFlags.Static)
        .Select(field => (OpCode)field.GetValue(null)).ToDictionary(code => code.Value);

    private readonly Dictionary<MethodBase, MethodBase> callers = [];
    private readonly Queue<MethodBase> waiting = [];

    /// <summary>
    /// Finds the chains of calls that lead to a forbidden member, or to an object that may be null because its type is among the "missing" ones. A
    /// method may use such an object if it also checks it for null. Each chain is returned as a line of names.
    /// </summary>
    public List<string> WaysTo(Type[] missing, params MemberInfo[] forbidden)
    {
        var ways = new List<string>();
        foreach (var own in self.GetMembers(BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly).OfType<MethodBase>())
            Visit(own, null);
        while (waiting.TryDequeue(out var operation))
        {
            var uses = Uses(operation).ToArray();
            var tested = uses.Where(use => use.Tested).Select(use => Result(use.Member)).ToHashSet();
            foreach (var (member, _) in uses)
            {
                var needed = missing.Contains(member.DeclaringType) && member is (FieldInfo { IsStatic: false } or MethodInfo { IsStatic: false });
                if (forbidden.Contains(member) || needed && !tested.Contains(member.DeclaringType))
                    ways.Add(Way(operation) + " > " + member.DeclaringType.Name + "." + member.Name);
                else if (!needed && member is MethodBase called) Visit(called, operation);
            }
        }
        return [.. ways.Distinct()];
    }

    private static Type Result(MemberInfo member) => (member as FieldInfo)?.FieldType ?? (member as MethodInfo)?.ReturnType;

    public int Count => callers.Count;

    private void Visit(MethodBase operation, MethodBase caller)
    {
        if (operation.DeclaringType is not { } home || home.Assembly.GetName().Name?.StartsWith("Quorvel.", StringComparison.Ordinal) != true) return;
        // If the examined type overrides this member, the override is what runs.
        if (operation is MethodInfo { IsVirtual: true } method && home.IsAssignableFrom(self))
            operation = self.GetMethods(BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance)
                .FirstOrDefault(own => own.GetBaseDefinition() == method.GetBaseDefinition()) ?? operation;
        if (!callers.TryAdd(operation, caller)) return;
        waiting.Enqueue(operation);
        if (operation is MethodInfo { IsVirtual: true } root && !home.IsAssignableFrom(self))
            foreach (var kind in home.Assembly.GetTypes())
                if (kind.IsSubclassOf(home) && kind.GetMethods(BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.DeclaredOnly)
                    .FirstOrDefault(own => own.GetBaseDefinition() == root.GetBaseDefinition()) is { } own) Visit(own, caller);
        // The code of an iterator is in the "MoveNext" of the object that it creates.
        if (home.IsDefined(typeof(CompilerGeneratedAttribute)) && operation.IsConstructor && home.GetMethod("MoveNext", BindingFlags.NonPublic | BindingFlags.Instance) is { } next)
            Visit(next, operation);
    }

    private string Way(MethodBase operation) => (callers[operation] is { } caller ? Way(caller) + " > " : "") + operation.Name;

    private static IEnumerable<(MemberInfo Member, bool Tested)> Uses(MethodBase operation)
    {
        if (operation.GetMethodBody()?.GetILAsByteArray() is not { } body) yield break;
        var typeArguments = operation.DeclaringType is { IsGenericType: true } home ? home.GetGenericArguments() : null;
        var arguments = operation.IsGenericMethod ? operation.GetGenericArguments() : null;
        for (var at = 0; at < body.Length;)
        {
            var code = Code(body, ref at);
            if (code.OperandType is OperandType.InlineField or OperandType.InlineMethod or OperandType.InlineTok
                && operation.Module.ResolveMember(BitConverter.ToInt32(body, at), typeArguments, arguments) is { } member)
            {
                var after = at + 4;
                var next = after < body.Length ? Code(body, ref after) : OpCodes.Nop;
                yield return (member is MethodInfo { IsGenericMethod: true } made ? made.GetGenericMethodDefinition() : member,
                    next.FlowControl == FlowControl.Cond_Branch || next == OpCodes.Dup || next == OpCodes.Ldnull);
            }
            at += Size(code, body, at);
        }
    }

    private static OpCode Code(byte[] body, ref int at) => codes[body[at] == 0xFE ? (short)(0xFE00 | body[(at += 2) - 1]) : body[at++]];

    private static int Size(OpCode code, byte[] body, int at) => code.OperandType switch
    {
        OperandType.InlineNone => 0,
        OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar => 1,
        OperandType.InlineVar => 2,
        OperandType.InlineI8 or OperandType.InlineR => 8,
        OperandType.InlineSwitch => 4 + 4 * BitConverter.ToInt32(body, at),
        _ => 4,
    };
}
