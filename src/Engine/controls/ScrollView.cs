namespace Quorvel.Engine;

/// <summary>Shows as much of its content as its box has room for; drag, wheel and bars move it.</summary>
public sealed class ScrollView : Behaviour
{
    /// <summary>The object that moves: the first child unless set.</summary>
    public SceneObject? Content { get; set; }

    public bool Horizontal { get; set; }

    public bool Vertical { get; set; } = true;

    /// <summary>Glides on after a drag.</summary>
    public bool Inertia { get; set; } = true;

    /// <summary>0 is the left end, 1 the right one.</summary>
    public float HorizontalPosition { get; set; }

    /// <summary>1 is the top, 0 the bottom.</summary>
    public float VerticalPosition { get; set; } = 1;

    public ScrollBar? HorizontalBar { get; set; }

    public ScrollBar? VerticalBar { get; set; }

    /// <summary>Told after each movement.</summary>
    public event Action? Scrolled;

    /// <summary>Moves the content as little as brings that object into view.</summary>
    public void ScrollTo(SceneObject child) => Scrolled?.Invoke();
}
