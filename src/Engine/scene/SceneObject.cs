namespace Quorvel.Engine;

/// <summary>A named object in the scene. It has a place, behaviors and children.</summary>
public sealed partial class SceneObject
{
    private readonly List<SceneObject> children = [];
    private readonly List<Behaviour> behaviours = new(1);
    private bool active = true, lays;

    public SceneObject(Stage stage, string name, SceneObject? parent = null)
    {
        Stage = stage;
        Name = name;
        (parent ?? stage.Top).Attach(this);
    }

    internal SceneObject(Stage stage)
    {
        Stage = stage;
        Name = "";
        ActiveInScene = true;
    }

    public Stage Stage { get; }

    public string Name { get; set; }

    public SceneObject? Parent { get; private set; }

    public IReadOnlyList<SceneObject> Children => children;

    /// <summary>The same list as <see cref="Children"/>, for searches through the whole scene: a loop over a List allocates nothing.</summary>
    internal List<SceneObject> ChildList => children;

    public IReadOnlyList<Behaviour> Behaviours => behaviours;

    public bool Destroyed { get; private set; }

    /// <summary>Whether the object itself is switched on. It is shown only if all its ancestors are active, too.</summary>
    public bool Active
    {
        get => active;
        set
        {
            if (value && Destroyed) Log.Error($"{Path} is gone and can't be shown");
            if (active == value || Destroyed) return;
            active = value;
            UpdateActive();
        }
    }

    public bool ActiveInScene { get; private set; }

    /// <summary>The view that scrolls this object and decides which of its children are in sight.</summary>
    internal ScrollView? Viewer { get; set; }

    /// <summary>True for a layer, which is drawn and pressed separately from its siblings.</summary>
    internal bool IsLayer { get; private set; }

    /// <summary>How far below their places the children are drawn. For example, the label of a pressed button sinks with it.</summary>
    internal float Sunk { get; set; }

    /// <summary>The names from the top of the scene down to this object, joined by "/".</summary>
    public string Path => Parent is null || Parent == Stage.Top ? Name : $"{Parent.Path}/{Name}";

    /// <summary>The object's place among its siblings. Later ones are drawn above earlier ones.</summary>
    public int Index
    {
        get => Parent?.children.IndexOf(this) ?? 0;
        set
        {
            if (Parent is null) return;
            Parent.children.Remove(this);
            Parent.children.Insert(Math.Clamp(value, 0, Parent.children.Count), this);
            Parent.LayoutChanged();
        }
    }

    public T Add<T>() where T : Behaviour, new() => Add(new T());

    public T Add<T>(T behaviour) where T : Behaviour
    {
        if (behaviour.Object is not null) throw new ArgumentException($"{typeof(T).Name} is already on {behaviour.Object.Path}");
        behaviour.Object = this;
        behaviours.Add(behaviour);
        IsLayer |= behaviour is Layer;
        lays |= behaviour is ILayoutGroup;
        if (ActiveInScene) Stage.Refresh(behaviour);
        return behaviour;
    }

    /// <summary>The object's first behavior of the given class or interface. Null if there is none.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var behaviour in behaviours)
            if (behaviour is T found) return found;
        return null;
    }

    /// <inheritdoc cref="Get{T}"/>
    internal Behaviour? Get(Type type)
    {
        foreach (var behaviour in behaviours)
            if (type.IsInstanceOfType(behaviour)) return behaviour;
        return null;
    }

    public T? GetInParents<T>() where T : class
    {
        for (var at = this; at is not null; at = at.Parent)
            if (at.Get<T>() is { } found) return found;
        return null;
    }

    /// <summary>The first behavior of the given class on the object or below it, hidden objects included.</summary>
    public T? GetInChildren<T>() where T : class
    {
        if (Get<T>() is { } own) return own;
        foreach (var child in children)
            if (child.GetInChildren<T>() is { } found) return found;
        return null;
    }

    /// <summary>The descendant at a path of names, such as "panel/title", even if it is hidden. Null if there is none.</summary>
    public SceneObject? Child(string path)
    {
        var at = this;
        foreach (var name in path.Split('/'))
        {
            at = at.children.Find(c => c.Name == name);
            if (at is null) return null;
        }
        return at;
    }

    /// <summary>The first descendant with the given name, in drawing order. Null if there is none.</summary>
    public SceneObject? Search(string name, bool activeOnly = false)
    {
        foreach (var child in children)
        {
            if (activeOnly && !child.ActiveInScene) continue;
            if (child.Name == name) return child;
            if (child.Search(name, activeOnly) is { } found) return found;
        }
        return null;
    }

    public void Destroy()
    {
        if (Destroyed) return;
        if (Parent is null) throw new InvalidOperationException("The top of the scene can't be destroyed");
        Parent.Detach(this);
        MarkDestroyed();
    }

    public void DestroyChildren()
    {
        while (children.Count > 0) children[^1].Destroy();
    }

    public override string ToString() => Path;

    /// <summary>Sorts the children. Those that compare as equal keep their order.</summary>
    public void SortChildren(Comparison<SceneObject> compare)
    {
        var moved = false;
        for (var i = 1; i < children.Count; i++)
            for (var at = i; at > 0 && compare(children[at - 1], children[at]) > 0; at--)
                (children[at - 1], children[at], moved) = (children[at], children[at - 1], true);
        if (moved) LayoutChanged();
    }

    private void Attach(SceneObject child)
    {
        if (Destroyed) throw new InvalidOperationException($"{Name} is destroyed");
        child.Parent = this;
        children.Add(child);
        child.PlaceChanged();
        if (child.IsBox) child.Fit();
        child.UpdateActive();
    }

    private void Detach(SceneObject child)
    {
        children.Remove(child);
        child.Parent = null;
        LayoutChanged();
        Redraw();
    }

    private void MarkDestroyed()
    {
        SetActiveInScene(false);
        Covered = false;
        Destroyed = true;
        foreach (var behaviour in behaviours)
            if (behaviour.Created) Stage.Guard(behaviour, static b => b.OnDestroyed());
        foreach (var child in children) child.MarkDestroyed();
    }

    private void UpdateActive()
    {
        SetActiveInScene(active && Parent is { ActiveInScene: true });
        Parent?.LayoutChanged();
    }

    private void SetActiveInScene(bool now)
    {
        if (ActiveInScene == now) return;
        ActiveInScene = now;
        // The stage makes missing pictures in parallel before it draws them. For only one or two children, that isn't worth the extra work.
        if (now && children.Count > 2 && !IsBehind) Stage.Appeared();
        Redraw();
        // A handler may add, hide or destroy objects, so the lists and the flag are checked again at each step.
        for (var i = 0; i < behaviours.Count && ActiveInScene == now; i++) Stage.Refresh(behaviours[i]);
        for (var i = 0; i < children.Count && ActiveInScene == now; i++)
        {
            var child = children[i];
            child.SetActiveInScene(now && child.active);
        }
    }
}
