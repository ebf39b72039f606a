namespace Quorvel.Engine;

/// <summary>
/// How names in screen files are found. An object whose behaviours name others opens a scope: a search looks there first,
/// at the objects themselves but not inside scopes below it, then outwards up to all screens.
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
            if ((scope.OpensScope || scope.Parent is null) && Below(scope, first) is { } found)
                return slash < 0 ? found : Inside(found, path[(slash + 1)..]);
        }
        return null;
    }

    private static SceneObject? Inside(SceneObject? at, string path)
    {
        foreach (var name in path.Split('/')) at = at is null ? null : Below(at, name);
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
