namespace Quorvel.Engine;

/// <summary>
/// How names in screen files are found. A screen, and an object whose behaviour names others below it, opens a scope: a search
/// looks there first, but not inside scopes below it, then outwards up to all screens. One of these serves while the scene stays as it is.
/// </summary>
internal sealed class Names(bool lists = true)
{
    /// <summary>For the running game, where the scene changes between two searches.</summary>
    private static readonly Names once = new(lists: false);

    /// <summary>The names in each scope, or null after the first search in it: only another one is worth listing them.</summary>
    private readonly Dictionary<SceneObject, Scope?> scopes = [];

    /// <summary>The same with all that lies in inner scopes.</summary>
    private readonly Dictionary<SceneObject, Scope?> depths = [];

    /// <summary>What lies in a scope, and what takes a name of it a second time, with the first of that name.</summary>
    public sealed class Scope
    {
        public Dictionary<string, SceneObject> First { get; } = [];

        public List<(SceneObject Item, SceneObject First)> Twice { get; } = [];
    }

    /// <summary>A name as seen from an object, with the names of inner objects after "/", or null.</summary>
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
            // While a new "Root" replaces the old one there are two: each sees itself alone.
            if (found is null && scope.Parent is { Parent: null } && scope.Name == first) found = scope;
            // Everything sees all screens, also those inside others, and what else stands on "Root".
            if (found is null && scope.Parent is null)
                found = scope.Stage.Screens.Screen(first) ?? (outermost?.Name != "Root" && scope.Child("Root") is { } root ? Below(root, first) : null);
            if (found is not null) return slash < 0 ? found : Inside(found, path[(slash + 1)..]);
        }
        return null;
    }

    /// <summary>All that has a name in the scope.</summary>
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
        // Whoever names the way may also mean what lies in an inner scope.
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
            // What has no name is called after its element, in brackets.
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
