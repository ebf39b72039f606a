namespace Quorvel.Engine;

/// <summary>
/// When something fills the window, the objects behind it keep working: their clocks run and their values change. But they aren't drawn, and
/// their changes don't make the window redraw.
/// </summary>
public sealed partial class SceneObject
{
    public bool Covered
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Stage.Covers += value ? 1 : -1;
            Stage.Appeared();
        }
    }

    /// <summary>True when the object, or one that contains it, lies behind something that fills the window.</summary>
    internal bool IsBehind
    {
        get
        {
            if (Stage.Covers == 0) return false;
            for (var at = this; at is not null; at = at.Parent)
                if (at.Covered) return true;
            return false;
        }
    }

    /// <summary>Has a new value after every visible change of the object.</summary>
    internal int Version { get; private set; }

    /// <summary>Call this after anything visible of the object has changed.</summary>
    /// <param name="inPlace">True when nothing has moved, appeared or disappeared, so that the same objects are under the pointer as before.</param>
    internal void Redraw(bool inPlace = false)
    {
        Version++;
        if (!IsBehind) Stage.Change(inPlace);
    }
}
