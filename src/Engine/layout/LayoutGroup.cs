using System.Numerics;

namespace Quorvel.Engine;

/// <summary>Places the active children of its object, and does it again whenever they change. Hidden children take no space.</summary>
public abstract class LayoutGroup : Behaviour, ILayoutGroup
{
    private readonly List<SceneObject> shown = [];
    private Padding padding;
    private Align align;
    private bool fitToContent;

    public Padding Padding { get => padding; set => Set(ref padding, value); }

    /// <summary>Where the children are placed, as a group, if the box is larger than they need.</summary>
    public Align Align { get => align; set => Set(ref align, value); }

    /// <summary>Fits the box to its children and padding: the width of a row, or the height of a column or grid.</summary>
    public bool FitToContent { get => fitToContent; set => Set(ref fitToContent, value); }

    public override void OnEnabled() => Object.LayoutChanged();

    public void Arrange()
    {
        if (!Enabled || !Object.ActiveInScene) return;
        shown.Clear();
        for (var i = 0; i < Object.Children.Count; i++)
            if (Object.Children[i].Active) shown.Add(Object.Children[i]);
        Arrange(shown);
        shown.Clear();
    }

    protected abstract void Arrange(List<SceneObject> children);

    /// <summary>The alignment as two numbers: 0, 0 is the upper left corner, and 1, 1 the lower right one.</summary>
    protected Vector2 AlignFactor => new((int)align % 3 / 2f, (int)align / 3 / 2f);

    protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        Object?.LayoutChanged();
    }
}
