using System.Reflection;

namespace Quorvel.Engine;

/// <summary>A behavior of an element in a screen file, with its values, its references and the operations that its events call.</summary>
internal sealed class BehaviourPlan(BehaviourClass type, Markup source)
{
    private readonly List<(Member Member, object? Value, string Text)> values = [];

    /// <summary>For each field, the way down to the object that it refers to: the index of a child on each level. Null until it has been found.</summary>
    private readonly int[]?[] ways = type.SceneFields.Length == 0 ? [] : new int[type.SceneFields.Length][];

    public BehaviourClass Class => type;

    public Markup Source => source;

    public List<(Member Member, Markup.Attribute Attribute)> References { get; } = [];

    public List<(EventInfo Event, Markup.Attribute Attribute)> Events { get; } = [];

    public bool NeedsBinding => type.SceneFields.Length > 0 || References.Count > 0 || Events.Count > 0;

    /// <summary>Whether an attribute in the screen file sets the field.</summary>
    public bool Refers(Member field)
    {
        foreach (var (member, _) in References)
            if (member.Name == field.Name) return true;
        return false;
    }

    public bool Knows(string attribute) => type.FindEvent(attribute) is not null || type.FindMember(attribute) is not null;

    public bool Read(in Markup.Attribute attribute)
    {
        if (type.FindEvent(attribute.Name) is { } happening) Events.Add((happening, attribute));
        else if (type.FindMember(attribute.Name) is not { } member) return false;
        else if (member.IsReference) References.Add((member, attribute));
        else
        {
            var value = PlainValues.Parse(attribute.Value, member.Type);
            values.Add((member, PlainValues.Changeable(member.Type) ? null : value, attribute.Value));
        }
        return true;
    }

    /// <summary>
    /// Remembers the way from an object to the one that a field refers to. All objects that are built by this plan have the same structure, so the
    /// way is the same for each of them.
    /// </summary>
    public void KeepWay(int field, SceneObject from, SceneObject to)
    {
        var way = new List<int>();
        for (var at = to; at != from; at = at.Parent!) way.Insert(0, at.Index);
        ways[field] = [.. way];
    }

    /// <summary>The object at the end of a field's remembered way, or null if it isn't there.</summary>
    public SceneObject? FollowWay(int field, SceneObject from)
    {
        if (ways[field] is not { } way) return null;
        foreach (var place in way)
        {
            if (place >= from.ChildList.Count) return null;
            from = from.ChildList[place];
        }
        return from.Name == type.SceneFields[field].Name ? from : null;
    }

    public Behaviour Build(SceneObject item)
    {
        var behaviour = item.Add(type.Create());
        foreach (var (member, value, text) in values) member.Set(behaviour, value ?? PlainValues.Parse(text, member.Type));
        return behaviour;
    }
}
