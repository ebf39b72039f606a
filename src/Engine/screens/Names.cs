namespace Quorvel.Engine;

/// <summary>
/// Finds objects by the names in screen files. Each screen opens a scope, and so does an object whose behavior refers to others below it by
/// name. A search begins in the nearest scope, but skips the scopes inside it. Then come the scopes around it, and finally all screens.
/// With "lists", an instance remembers names, so it can be used only as long as the scene doesn't change.
/// </summary>
internal sealed class Names(bool lists = true)
{
    /// <summary>Searches the running game. It keeps no lists, because the scene may change between two searches.</summary>
    private static readonly Names once = new(lists: false);

    /// <summary>
    /// The names in each scope. A scope's entry is null after the first search in it, since listing all names is worth it only from the second search on.
    /// </summary>
    private readonly Dictionary<SceneObject, Scope?> scopes = [];

    /// <summary>The names in each scope and in all scopes inside it.</summary>
    private readonly Dictionary<SceneObject, Scope?> depths = [];

    /// <summary>The objects of a scope by name. If several have the same name, "Twice" pairs each later one with the first.</summary>
    public sealed class Scope
    {
        public Dictionary<string, SceneObject> First { get; } = [];

        public List<(SceneObject Item, SceneObject First)> Twice { get; } = [];
    }

    /// <summary>
    /// Returns the object that a name refers to, or null. The search starts from the given object. In a path such as "guideUI/councilTab", each
    /// name is looked up inside the object before it.
    /// </summary>
    public static SceneObject? Find(SceneObject from, string path) => once.Search(from, path);

    /// <inheritdoc cref="Find"/>
    public SceneObject? Search(SceneObject from, string path)
    {
        var slash = path.IndexOf('/');
        var first = slash < 0 ? path : path[..slash];
        SceneObject? outermost = null;
        for (var scope = from; scope is not null; (outermost, scope) = (scope, scope.Parent))
        {
            var found = scope.OpensScope || scope.Parent is null ? Below(scope, first) : null;
            // While a new "Root" is replacing the old one, both exist, and a search has to find the one that it started in.
            if (found is null && scope.Parent is { Parent: null } && scope.Name == first) found = scope;
            // Every object can refer to all screens, even those inside others, and to everything else on "Root".
            if (found is null && scope.Parent is null)
                found = scope.Stage.Screens.Screen(first) ?? (outermost?.Name != "Root" && scope.Child("Root") is { } root ? Below(root, first) : null);
            if (found is not null) return slash < 0 ? found : Inside(found, path[(slash + 1)..]);
        }
        return null;
    }

    /// <summary>Lists the names below an object. Those in the scopes inside it are included only if "deep" is true.</summary>
    public Scope In(SceneObject item, bool deep = false)
    {
        var known = deep ? depths : scopes;
        if (known.GetValueOrDefault(item) is { } listed) return listed;
        var scope = known[item] = new Scope();
        Gather(item, scope, deep);
        return scope;
    }

    private SceneObject? Inside(SceneObject? at, string path)
    {
        // A name that isn't in the scope itself may be in one of the scopes inside it.
        foreach (var name in path.Split('/')) at = at is null ? null : Below(at, name) ?? Below(at, name, deep: true);
        return at;
    }

    private SceneObject? Below(SceneObject parent, string name, bool deep = false) =>
        !lists || (deep ? depths : scopes).TryAdd(parent, null) ? Walk(parent, name, deep) : In(parent, deep).First.GetValueOrDefault(name);

    private static SceneObject? Walk(SceneObject parent, string name, bool deep)
    {
        foreach (var child in parent.ChildList)
        {
            if (child.Name == name) return child;
            if ((deep || !child.OpensScope) && Walk(child, name, deep) is { } found) return found;
        }
        return null;
    }

    private static void Gather(SceneObject parent, Scope scope, bool deep)
    {
        foreach (var child in parent.ChildList)
        {
            // An object without a name of its own is named after its element, in parentheses: "(Button)".
            if (child.Name[0] != '(' && !scope.First.TryAdd(child.Name, child)) scope.Twice.Add((child, scope.First[child.Name]));
            if (deep || !child.OpensScope) Gather(child, scope, deep);
        }
    }

    /// <summary>Whether one of the fields refers to an object below the given one.</summary>
    public static bool Holds(SceneObject item, BehaviourClass.SceneField[] fields)
    {
        foreach (var child in item.ChildList)
            if (Array.Exists(fields, f => f.Name == child.Name) || Holds(child, fields)) return true;
        return false;
    }
}
