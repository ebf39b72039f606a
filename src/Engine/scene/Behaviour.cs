namespace Quorvel.Engine;

/// <summary>
/// A part of an object that makes it do something. The stage calls its handlers, the methods whose names begin with "On". If one of them throws
/// an exception, the stage logs it and goes on. Other code may call the handlers, too, even on hidden objects.
/// </summary>
public abstract class Behaviour
{
    private bool enabled = true;

    internal bool Created { get; set; }
    internal bool Running { get; set; }
    internal bool HasStarted { get; set; }

    /// <summary>The index, in the latest <see cref="DrawPlan"/>, of the step that draws this behavior.</summary>
    internal int DrawnAt { get; set; }

    public SceneObject Object { get; internal set; } = null!;

    public Stage Stage => Object.Stage;

    /// <summary>False switches this behavior off without hiding its object.</summary>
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

    /// <summary>Called once, before the first <see cref="OnEnabled"/>.</summary>
    public virtual void OnCreated() { }

    /// <summary>
    /// Called each time the behavior begins to work: when <see cref="Enabled"/> is set to true on an active object, or when the object
    /// becomes active in the scene. An object's behaviors are called before those of its children.
    /// </summary>
    public virtual void OnEnabled() { }

    /// <summary>Called once, before the behavior's first frame. By then, its creator has set its fields.</summary>
    public virtual void OnStarted() { }

    /// <summary>Called 30 times a second.</summary>
    public virtual void OnFrame() { }

    /// <summary>
    /// Called after <see cref="OnFrame"/> of all behaviors, for slight movements such as smoke. While the player only watches, the window
    /// shows only every other one of these frames.
    /// </summary>
    public virtual void OnLateFrame() { }

    /// <summary>Called every 0.02 seconds.</summary>
    public virtual void OnFixedStep() { }

    /// <summary>Called at the display's own rate, for everything that must move smoothly. Don't use it for the game's clocks or income.</summary>
    public virtual void OnDisplayFrame(float seconds) { }

    /// <summary>Called when the window becomes the active one, and when it stops being the active one.</summary>
    public virtual void OnFocus(bool focused) { }

    public virtual void OnDisabled() { }

    public virtual void OnDestroyed() { }

    /// <summary>
    /// Runs the first step of the routine at once and one more step in each frame, even while the object is hidden,
    /// until the routine ends or the object is destroyed.
    /// </summary>
    public Routine Run(System.Collections.IEnumerator routine) => Stage.Routines.Run(Object, routine);
}
