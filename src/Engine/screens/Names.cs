namespace Quorvel.Engine;

/// <summary>
/// How names in screen files are found. A screen, and an object whose behaviour names others below it, opens a scope: a search
/// looks there first, but not inside scopes below it, then outwards up to all screens.
/// </summary>
internal static class Names
{
    /// <summary>A name as seen from an object, with the names of inner objects after "/", or null.</summary>
    public static SceneObject? Find(SceneObject from, string path)
    {
        var slash = path.IndexOf('/');
        var first = slash < 0 ? path : path[..slash];
        for (var scope = from; scope is not null; scope = scope.Parent)
        {
            var found = scope.OpensScope || scope.Parent is null ? Below(scope, first) : null;
            // While a new "Root" replaces the old one there are two: each sees itself.
            if (found is null && scope.Parent is { Parent: null } && scope.Name == first) found = scope;
            // Everything sees all screens, also those inside others, and what else stands on "Root".
            if (found is null && scope.Parent is null)
                found = scope.Stage.Screens.Screen(first) ?? (scope.Child("Root") is { } root ? Below(root, first) : null);
            if (found is not null) return slash < 0 ? found : Inside(found, path[(slash + 1)..]);
        }
        return null;
    }

    private static SceneObject? Inside(SceneObject? at, string path)
    {
        // Whoever names the way may also mean what lies in an inner scope.
        foreach (var name in path.Split('/')) at = at is null ? null : Below(at, name) ?? at.Search(name);
        return at;
    }

    private static SceneObject? Below(SceneObject parent, string name)
    {
        var children = parent.Children;
        for (var i = 0; i < children.Count; i++)
        {
            var child = children[i];
            if (child.Name == name) return child;
            if (!child.OpensScope && child.Children.Count > 0 && Below(child, name) is { } found) return found;
        }
        return null;
    }

    /// <summary>True when one of the fields names something below the object.</summary>
    public static bool Holds(SceneObject item, BehaviourClass.SceneField[] fields)
    {
        foreach (var child in item.Children)
            if (Array.Exists(fields, f => f.Name == child.Name) || Holds(child, fields)) return true;
        return false;
    }

    /// <summary>All names of a scope, and the objects that take a name twice.</summary>
    public static void Gather(SceneObject scope, Dictionary<string, SceneObject> names, Action<SceneObject, SceneObject> twice)
    {
        foreach (var child in scope.Children)
        {
            if (child.Name[0] != '(' && !names.TryAdd(child.Name, child)) twice(child, names[child.Name]);
            if (!child.OpensScope) Gather(child, names, twice);
        }
    }
}
