namespace Quorvel.Engine;

/// <summary>What lies behind something that fills the window lives on: its clocks run and its values change. But none of it is drawn, and no change there makes the window draw.</summary>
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

    /// <summary>True when it lies behind something that fills the window, or below an object that does.</summary>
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

    /// <summary>Has a new value whenever something visible of it has changed.</summary>
    internal int Version { get; private set; }

    /// <summary>Call this after anything visible of it has changed.</summary>
    /// <param name="inPlace">True when everything still lies where it was, for the pointer, too.</param>
    internal void Redraw(bool inPlace = false)
    {
        Version++;
        if (!IsBehind) Stage.Change(inPlace);
    }
}
