using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Quorvel.Engine;

/// <summary>
/// A class that derives from <see cref="Behaviour"/>, with the members that screen files can set. Each class and member is looked up only once.
/// </summary>
internal sealed class BehaviourClass
{
    private const BindingFlags Instance = BindingFlags.Instance | BindingFlags.Public;

    private static readonly ConcurrentDictionary<string, BehaviourClass?> ByName = new();
    private static readonly ConcurrentDictionary<Type, BehaviourClass> ByType = new();
    private static Assembly[] assemblies = [typeof(BehaviourClass).Assembly];

    private readonly ConcurrentDictionary<string, Member?> members = new();

    private BehaviourClass(Type type)
    {
        Type = type;
        var fields = new List<SceneField>();
        for (var at = type; at != typeof(Behaviour) && at != typeof(Graphic) && at != typeof(Control); at = at!.BaseType)
            foreach (var field in at!.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                if (field.GetCustomAttribute<SceneAttribute>() is { } scene)
                    fields.Add(new SceneField(new Member(field), scene.Name ?? field.Name, scene.Optional));
        SceneFields = [.. fields];
        // Screen files are read on another thread. If the constructor is compiled there, it doesn't delay the building of the screens.
        if (type.GetConstructor([]) is { } constructor) RuntimeHelpers.PrepareMethod(constructor.MethodHandle);
    }

    public readonly record struct SceneField(Member Member, string Name, bool Optional);

    public Type Type { get; }

    /// <summary>The fields that refer to objects of the scene by name.</summary>
    public SceneField[] SceneFields { get; }

    /// <summary>The names of all classes that screen files can use.</summary>
    public static IEnumerable<string> Names => assemblies.SelectMany(a => a.GetTypes()).Where(t => t.IsPublic && !t.IsAbstract && t.IsSubclassOf(typeof(Behaviour))).Select(t => t.Name);

    /// <summary>The attributes that an element can set on the behavior.</summary>
    public IEnumerable<string> Attributes => Type.GetFields(Instance).Select(f => f.Name)
        .Concat(Type.GetProperties(Instance).Where(p => p.CanWrite).Select(p => char.ToLowerInvariant(p.Name[0]) + p.Name[1..]))
        .Concat(Type.GetEvents(Instance).Select(e => "on" + e.Name));

    /// <summary>
    /// Registers an assembly, so that screen files can use its behaviors. They must be in the namespace that has the assembly's name.
    /// </summary>
    public static void Register(Assembly assembly)
    {
        if (assemblies.Contains(assembly)) return;
        assemblies = [.. assemblies, assembly];
        ByName.Clear();
    }

    public static BehaviourClass? Find(string name) => ByName.GetOrAdd(name, static name =>
    {
        foreach (var assembly in assemblies)
            if (assembly.GetType($"{assembly.GetName().Name}.{name}") is { IsAbstract: false } type && type.IsSubclassOf(typeof(Behaviour)))
                return Of(type);
        return null;
    });

    public static BehaviourClass Of(Type type) => ByType.GetOrAdd(type, static type => new BehaviourClass(type));

    public Behaviour Create() => (Behaviour)Activator.CreateInstance(Type)!;

    /// <summary>Finds a public field or property by its name. Its first letter may be lowercase even if it is a capital in the class.</summary>
    public Member? FindMember(string name) => members.GetOrAdd(name, static (name, type) => Look(type, name) ?? Look(type, Pascal(name)), Type);

    public EventInfo? FindEvent(string attribute) =>
        attribute.Length > 2 && attribute.StartsWith("on", StringComparison.Ordinal) && char.IsUpper(attribute[2])
            ? Type.GetEvent(attribute[2..], Instance)
            : null;

    private static Member? Look(Type type, string name)
    {
        if (type.GetField(name, Instance) is { IsInitOnly: false } field && field.DeclaringType != typeof(Behaviour)) return new Member(field);
        if (type.GetProperty(name, Instance) is { CanWrite: true } property && property.SetMethod!.IsPublic && name != nameof(Behaviour.Object)) return new Member(property);
        return null;
    }

    private static string Pascal(string name) => char.ToUpperInvariant(name[0]) + name[1..];
}

/// <summary>A field or property of a behavior that is set when a screen is built.</summary>
internal sealed class Member
{
    private readonly FieldInfo? inField;
    private readonly PropertyInfo? inProperty;

    public Member(FieldInfo field) => (inField, Type) = (field, field.FieldType);

    public Member(PropertyInfo property) => (inProperty, Type) = (property, property.PropertyType);

    public Type Type { get; }

    public string Name => ((MemberInfo?)inField ?? inProperty)!.Name;

    /// <summary>The class that declares the field or property.</summary>
    public Type Owner => ((MemberInfo?)inField ?? inProperty)!.DeclaringType!;

    /// <summary>The type of the entries if the member is a list or an array, otherwise null.</summary>
    public Type? EntryType => Type.IsArray ? Type.GetElementType()
        : Type.IsGenericType && Type.GetGenericTypeDefinition() == typeof(List<>) ? Type.GetGenericArguments()[0] : null;

    /// <summary>True when the value, or each of its entries, is an object in the scene or a behavior on one.</summary>
    public bool IsReference
    {
        get
        {
            var type = EntryType ?? Type;
            return type == typeof(SceneObject) || type.IsSubclassOf(typeof(Behaviour)) || (type.IsInterface && !type.IsGenericType);
        }
    }

    public void Set(object target, object? value)
    {
        if (inField is not null) inField.SetValue(target, value);
        else inProperty!.SetValue(target, value);
    }
}
