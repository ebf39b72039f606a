namespace Quorvel.Engine;

/// <summary>
/// What an object does. The handlers are public: other code may call them, on hidden objects too.
/// An exception in one of them ends that call, is logged, and stops nothing else.
/// </summary>
public abstract class Behaviour
{
    private bool enabled = true;

    internal bool Created { get; set; }
    internal bool Running { get; set; }
    internal bool HasStarted { get; set; }

    /// <summary>Its place among the steps of the last picture.</summary>
    internal int DrawnAt { get; set; }

    public SceneObject Object { get; internal set; } = null!;

    public Stage Stage => Object.Stage;

    /// <summary>False switches this behaviour off without hiding its object.</summary>
    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value) return;
            enabled = value;
            if (Object is not { ActiveInScene: true }) return;
            Stage.Refresh(this);
            Object.Redraw();
        }
    }

    public bool Destroyed => Object is null || Object.Destroyed;

    public T? Get<T>() where T : class => Object.Get<T>();

    /// <summary>Once, when the object first becomes active in the scene, before it is enabled.</summary>
    public virtual void OnCreated() { }

    /// <summary>Each time it becomes active in the scene, parents before children.</summary>
    public virtual void OnEnabled() { }

    /// <summary>Once, before its first frame, when its creator has set its fields.</summary>
    public virtual void OnStarted() { }

    /// <summary>30 times a second.</summary>
    public virtual void OnFrame() { }

    /// <summary>After every behaviour's <see cref="OnFrame"/>, for signs of life such as smoke: while the player only watches, the window shows every second one.</summary>
    public virtual void OnLateFrame() { }

    /// <summary>Every 0.02 seconds.</summary>
    public virtual void OnFixedStep() { }

    /// <summary>At the display's own rate, for what must move smoothly; never for the game's clocks or income.</summary>
    public virtual void OnDisplayFrame(float seconds) { }

    /// <summary>The window got or lost the player's attention.</summary>
    public virtual void OnFocus(bool focused) { }

    public virtual void OnDisabled() { }

    public virtual void OnDestroyed() { }

    /// <summary>Runs the routine's first step at once, then one a frame, even while the object is hidden, until it ends or the object is destroyed.</summary>
    public Routine Run(System.Collections.IEnumerator routine) => Stage.Routines.Run(Object, routine);
}
