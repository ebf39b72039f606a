namespace Quorvel.Engine;

/// <summary>What lies behind something that fills the window lives on: its clocks run and its values change. But none of it is drawn, and no change there asks for drawing.</summary>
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

    /// <summary>It lies behind such a thing, or below an object that does.</summary>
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

    /// <summary>Differs from before whenever something visible of it changed.</summary>
    internal int Version { get; private set; }

    /// <summary>To call after anything visible of it changed.</summary>
    /// <param name="inPlace">Everything lies where it was, also for the pointer.</param>
    internal void Redraw(bool inPlace = false)
    {
        Version++;
        if (!IsBehind) Stage.Change(inPlace);
    }
}
