namespace Quorvel.Engine;

/// <summary>
/// How names in screen files are found. A screen, and an object whose behaviour names others below it, opens a scope: a search
/// looks there first, but not inside scopes below it, then outwards up to all screens. An instance is valid as long as the scene doesn't change.
/// </summary>
internal sealed class Names(bool lists = true)
{
    /// <summary>For the running game, where the scene changes between two searches.</summary>
    private static readonly Names once = new(lists: false);

    /// <summary>The names in each scope, or null after the first search in it: listing them pays only from the second one on.</summary>
    private readonly Dictionary<SceneObject, Scope?> scopes = [];

    /// <summary>The same, including everything in inner scopes.</summary>
    private readonly Dictionary<SceneObject, Scope?> depths = [];

    /// <summary>What lies in a scope by name, and whatever has a name that is already taken, with the first of that name.</summary>
    public sealed class Scope
    {
        public Dictionary<string, SceneObject> First { get; } = [];

        public List<(SceneObject Item, SceneObject First)> Twice { get; } = [];
    }

    /// <summary>What a name means as seen from an object, or null. The names of inner objects follow after "/".</summary>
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
            // While a new "Root" replaces the old one, there are two: each sees only itself.
            if (found is null && scope.Parent is { Parent: null } && scope.Name == first) found = scope;
            // Everything sees all screens, even those inside others, and whatever else is on "Root".
            if (found is null && scope.Parent is null)
                found = scope.Stage.Screens.Screen(first) ?? (outermost?.Name != "Root" && scope.Child("Root") is { } root ? Below(root, first) : null);
            if (found is not null) return slash < 0 ? found : Inside(found, path[(slash + 1)..]);
        }
        return null;
    }

    /// <summary>Everything that has a name in the scope.</summary>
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
        // A path may also lead into an inner scope.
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
            // An object without a name is called after its element, in parentheses.
            if (child.Name[0] != '(' && !scope.First.TryAdd(child.Name, child)) scope.Twice.Add((child, scope.First[child.Name]));
            if (deep || !child.OpensScope) Gather(child, scope, deep);
        }
    }

    /// <summary>True when one of the fields names something below the object.</summary>
    public static bool Holds(SceneObject item, BehaviourClass.SceneField[] fields)
    {
        foreach (var child in item.ChildList)
            if (Array.Exists(fields, f => f.Name == child.Name) || Holds(child, fields)) return true;
        return false;
    }
}
