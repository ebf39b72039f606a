/*
 * Turns names from screen files into object references and event connections, in two steps. Add
 * queues each built behavior with its plan, and Bind later works through the queue, when the
 * objects that the names may mean exist. For each behavior it fills the scene fields, then the
 * references from attributes, then the events. A name that can't be resolved becomes an entry in
 * the fault list given to the constructor, and binding goes on with the next one. Along the way,
 * screens that are referred to from outside are collected, so Loose is meaningful only after Bind.
 */
using System.Collections;
using System.Reflection;

namespace Quorvel.Engine;

/// <summary>
/// Connects objects after they have been built: it sets fields that refer to objects by name, and connects events to the operations that they call.
/// </summary>
internal sealed class Binder(List<ScreenFault> faults)
{
    private readonly List<(Behaviour Behaviour, BehaviourPlan Plan)> waiting = [];
    /// <summary>
    /// Grows over all calls of Bind, since a screen may be referred to by a behavior that is bound
    /// in a later one.
    /// </summary>
    private readonly HashSet<SceneObject> referred = [];
    /// <summary>
    /// Kept apart from the faults because these entries are only handed out by Loose.
    /// </summary>
    private readonly List<ScreenFault> unneeded = [];
    /// <summary>
    /// Shared by all lookups of one Bind and replaced at its end, so that nothing in it carries
    /// over to objects that are built later.
    /// </summary>
    private Names names = new();

    /// <summary>
    /// Finds screens that nothing else refers to, and fields that are marked as optional although the object that they refer to exists on another
    /// screen.
    /// </summary>
    public IEnumerable<ScreenFault> Loose(IEnumerable<SceneObject> screens) => screens.Where(screen => !referred.Contains(screen))
        .Select(screen => screen.Markup!.FaultAt("name", $"nothing opens {screen.Name}, or refers to it")).Concat(unneeded);

    public void Add(Behaviour behaviour, BehaviourPlan plan) => waiting.Add((behaviour, plan));

    /// <summary>Call this when all objects that may be referred to are in the scene.</summary>
    public void Bind()
    {
        // All scopes are settled before the first lookup. In a single loop, the first behaviors
        // would be bound while later ones hadn't opened their scopes yet.
        foreach (var (behaviour, plan) in waiting)
            if (!behaviour.Object.OpensScope && plan.Class.SceneFields.Length > 0) behaviour.Object.OpensScope = Names.Holds(behaviour.Object, plan.Class.SceneFields);
        foreach (var (behaviour, plan) in waiting) Bind(behaviour, plan);
        waiting.Clear();
        names = new();
    }

    private void Bind(Behaviour behaviour, BehaviourPlan plan)
    {
        for (var field = 0; field < plan.Class.SceneFields.Length; field++) Fill(behaviour, plan, field);
        foreach (var (member, attribute) in plan.References) Refer(behaviour, member, attribute);
        foreach (var (happening, attribute) in plan.Events)
            foreach (var operation in attribute.Value.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            {
                // Each word of the attribute is connected on its own, so a fault in one operation
                // doesn't keep the others from being connected.
                if (Operations.Connect(behaviour, happening, operation, names, out var named) is { } fault) faults.Add(attribute.Fault(fault));
                LeadsOut(behaviour, named);
            }
    }

    /// <summary>
    /// An attribute takes precedence over the lookup by field name. Optional only excuses a missing
    /// object: one that exists but lacks the needed behavior is still a fault.
    /// </summary>
    private void Fill(Behaviour behaviour, BehaviourPlan plan, int at)
    {
        var field = plan.Class.SceneFields[at];
        var member = field.Member;
        if (plan.Refers(member)) return;
        // The remembered way saves a search for further objects of the same plan. It gives null if
        // none is kept or if the object at its end has another name.
        var found = plan.FollowWay(at, behaviour.Object) ?? Search(behaviour, plan, at);
        if (found is null && field.Optional) return;
        if (Value(found, member, field.Name, out var value) is { } fault) faults.Add(plan.Source.Fault($"{plan.Class.Type.Name}.{member.Name}: {fault}"));
        else member.Set(behaviour, value);
    }

    /// <summary>
    /// Names in the behavior's own scope come before those found by the wider search. A way is kept
    /// only for a match from that scope, on the same screen and without duplicate names there. A
    /// way of [2, 0] means the first child of the third child.
    /// </summary>
    private SceneObject? Search(Behaviour behaviour, BehaviourPlan plan, int at)
    {
        var field = plan.Class.SceneFields[at];
        var scope = names.In(behaviour.Object);
        foreach (var (second, first) in scope.Twice)
            faults.Add((second.Markup ?? first.Markup ?? plan.Source).Fault($"\"{second.Name}\" is already used as a name on line {first.Markup?.Line}"));
        var inside = scope.First.GetValueOrDefault(field.Name);
        var found = inside ?? names.Search(behaviour.Object, field.Name);
        if (LeadsOut(behaviour, found))
        {
            if (field.Optional) unneeded.Add((found!.Markup ?? plan.Source).Fault($"{found.Name} is there: take Optional off {plan.Class.Type.Name}.{field.Member.Name}"));
        }
        else if (inside is not null && scope.Twice.Count == 0) plan.KeepWay(at, behaviour.Object, inside);
        return found;
    }

    private void Refer(Behaviour behaviour, Member member, in Markup.Attribute attribute)
    {
        // An empty attribute means no reference, even if the template has one.
        if (attribute.Value == "") return;
        string? fault = null;
        object? value = null;
        // Several words list the entries themselves, while a single word names an object whose
        // children supply them: "a b" gives the entries a and b, but "a" gives the matching
        // children of a.
        if (member.EntryType is { } type && PlainValues.Words(attribute.Value) is { Length: > 1 } words)
        {
            var entries = new ArrayList();
            foreach (var word in words)
            {
                var named = names.Search(behaviour.Object, word);
                LeadsOut(behaviour, named);
                var wrong = One(named, type, word, out var entry);
                // Only the first fault is reported, but the remaining words are still looked up so
                // that their screens are marked as in use.
                fault ??= wrong;
                entries.Add(entry);
            }
            if (fault is null) value = Listed(entries, member);
        }
        else
        {
            var named = names.Search(behaviour.Object, attribute.Value);
            LeadsOut(behaviour, named);
            fault = Value(named, member, attribute.Value, out value);
        }
        if (fault is null) member.Set(behaviour, value);
        else faults.Add(attribute.Fault(fault));
    }

    /// <summary>
    /// Whether an object is outside the screen of the behavior that refers to it. If so, the object's screen is remembered as one that is in use.
    /// </summary>
    private bool LeadsOut(Behaviour behaviour, SceneObject? found)
    {
        var (from, to) = (ScreenOf(behaviour.Object), ScreenOf(found));
        // If the behavior is below no screen, whatever is found counts as outside.
        if (found is null || (from is not null && from == to)) return false;
        if (to is not null) referred.Add(to);
        return true;
    }

    /// <summary>
    /// The search starts at the object itself, so a screen is its own screen.
    /// </summary>
    private static SceneObject? ScreenOf(SceneObject? item)
    {
        while (item is not null && item.Markup is not { Kind: "Screen" }) item = item.Parent;
        return item;
    }

    /// <summary>
    /// Returns the fault, or null on success. For a list or array, only direct children are
    /// examined, and those without the entry type are skipped; it is a fault if none remains.
    /// </summary>
    private static string? Value(SceneObject? found, Member member, string name, out object? value)
    {
        if (found is null || member.EntryType is not { } type) return One(found, member.Type, name, out value);
        var entries = new ArrayList();
        foreach (var child in found.ChildList)
            if (One(child, type, name, out var entry) is null) entries.Add(entry);
        value = Listed(entries, member);
        return entries.Count > 0 ? null : $"\"{name}\" holds no {type.Name}";
    }

    private static string? One(SceneObject? found, Type type, string name, out object? value)
    {
        value = found;
        if (found is null) return $"there is no \"{name}\"";
        if (type == typeof(SceneObject)) return null;
        value = found.Get(type);
        return value is not null ? null : $"\"{name}\" has no {type.Name}";
    }

    /// <summary>
    /// The collection needs the member's exact type, because reflection wouldn't assign an object[]
    /// to a typed array field. EntryType admits only arrays and List&lt;&gt;, so the cast to IList
    /// holds.
    /// </summary>
    private static object Listed(ArrayList entries, Member member)
    {
        if (member.Type.IsArray) return entries.ToArray(member.EntryType!);
        var list = (IList)Activator.CreateInstance(member.Type)!;
        foreach (var entry in entries) list.Add(entry);
        return list;
    }
}
