/*
 * Each frame compares the object under the pointer with the last one: a change hides the box and
 * restarts the wait, after which the box is filled, placed and shown.
 */
using System.Numerics;

namespace Quorvel.Engine;

/// <summary>Shows the name of the object that the mouse rests on. The name is above the object, or below it if there isn't enough space above.</summary>
public sealed class TipView : Behaviour
{
    private const double Rest = 0.4;
    private const float Gap = 5, Edge = 4;
    private static readonly Vector2 Margin = new(20, 10);

    [Scene] public Text? tipText;

    private SceneObject? named;
    private double since;

    private SceneObject Box => tipText!.Object.Parent!;

    public override void OnFrame()
    {
        var now = Stage.Pointer.Named;
        if (now != named)
        {
            (named, since) = (now, Stage.Clock.Seconds);
            Box.Active = false;
        }
        else if (now is { Destroyed: false } && !Box.Active && Stage.Clock.Seconds - since >= Rest && Tip.NameOf(now) is { Length: > 0 } words) Show(now, words);
    }

    private void Show(SceneObject item, string words)
    {
        tipText!.Value = words;
        // The size is read right after the text is set, so the text must grow with its content.
        Box.Size = tipText.Object.Size + Margin;
        var (half, view) = (Box.Size / 2, Stage.View);
        var above = item.ScreenPoint(0.5f, 1);
        var y = above.Y + Gap + half.Y;
        if (y + half.Y > view.Height - Edge) y = item.ScreenPoint(0.5f, 0).Y - Gap - half.Y;
        // Math.Clamp throws if the maximum is below the minimum, hence Math.Max: with half.X 60 in
        // a view 100 wide, both limits are 64.
        Box.Position = new Vector3(Math.Clamp(above.X, half.X + Edge, Math.Max(half.X + Edge, view.Width - half.X - Edge)), y, 0);
        Box.Active = true;
    }
}
