/*
 * Walks down an open screen and reports faults that show only once sizes and positions are set.
 * Look opens the screen and advances three frames before it calls CheckShown, so the checks depend
 * on that order. CheckShown passes each object's text, layout group and control to the check for
 * it, then goes on to the children. Faults go through Add, which keeps equal ones once, under the
 * current LookName.
 */
using System.Numerics;

namespace Quorvel.Engine;

/// <summary>Finds faults that can be seen only on an open screen: too little space for texts and rows, and controls that can't be pressed.</summary>
public sealed partial class ScreenCheck
{
    /// <summary>Parts that overlap or stick out by no more than this aren't reported: the edges of letters and rounded sizes can cause that.</summary>
    private const float Slack = 1;

    private void CheckShown(SceneObject item)
    {
        if (item.Get<Text>() is { } text) CheckText(text);
        if (!item.ActiveInScene)
        {
            // In hidden parts, only the fixed texts are checked.
            foreach (var child in item.Children) CheckShown(child);
            return;
        }
        if (item.Get<LayoutGroup>() is { } group) CheckRoom(group);
        if (item.Get<Control>() is { Interactable: true } control) CheckControl(control);
        foreach (var child in item.Children) CheckShown(child);
    }

    private void CheckText(Text text)
    {
        // A hidden caption may still have the words of an earlier language, since texts change
        // only when shown. OnEnabled updates them before they are measured.
        if (!text.Object.ActiveInScene)
        {
            if (text.Get<Caption>() is not { } caption || text.Object.Parent?.Get<LayoutGroup>() is not null) return;
            caption.OnEnabled();
        }
        var (box, parent) = (text.Object, text.Object.Parent!);
        if (text.Overflows)
            Add(box, "rect", $"\"{text.Value}\" ({Language}) needs {text.PreferredWidth:0} by {text.PreferredHeight:0}, its box has {box.Width:0} by {box.Height:0}");
        else if (text.Grow is Grow.Width or Grow.Both && parent.Width > 0 && parent.Get<LayoutGroup>() is null && box.Width > parent.Width + Slack)
            Add(box, "rect", $"\"{text.Value}\" ({Language}) grows to {box.Width:0}, its parent has {parent.Width:0}");
        // A box lower than two lines counts as a single line: at a line height of 20, a height of
        // 39 is checked and 40 isn't.
        if (text is { RichText: false, Wrap: true, Align: Align.TopLeft or Align.Left or Align.BottomLeft } && box.Height < 2 * text.LineHeight && !box.Mirrored
            && parent.Children.Any(other => other.Get<Image>() is not null && IsBeside(other, box)))
            Add(box, "wrap", $"an Arabic name would stand far from the picture on the left of {box.Name}, which needs wrap=\"false\"");
    }

    /// <summary>Whether an object is directly on the left of another one with the same parent.</summary>
    private static bool IsBeside(SceneObject left, SceneObject right)
    {
        // LocalPosition is where the pivot lies, so subtracting pivot times size gives the low
        // corner. A picture from 10 to 42 is beside a text that starts at 50 (gap 8), but not at
        // 62 (gap 20) or 40 (overlap).
        var ((from, size), (to, other)) = (Box(left), Box(right));
        return to.X - from.X - size.X is >= 0 and < 20 && from.Y < to.Y + other.Y && to.Y < from.Y + size.Y;

        static (Vector2 From, Vector2 Size) Box(SceneObject item) => (new Vector2(item.LocalPosition.X, item.LocalPosition.Y) - item.Pivot * item.Size, item.Size);
    }

    private void CheckRoom(LayoutGroup group)
    {
        var item = group.Object;
        if (item.Size == Vector2.Zero) return;
        foreach (var child in item.Children)
        {
            if (!child.ActiveInScene) continue;
            var from = child.LocalPosition - new Vector3(child.Pivot * child.Size, 0);
            var to = from + new Vector3(child.Size, 0);
            // Children's positions count from the parent's pivot: a width of 100 with a pivot of
            // 0.5 allows -51 to 51, slack included.
            var (low, high) = (-item.Pivot * item.Size - new Vector2(Slack), (Vector2.One - item.Pivot) * item.Size + new Vector2(Slack));
            if (from.X >= low.X && from.Y >= low.Y && to.X <= high.X && to.Y <= high.Y) continue;
            Add(item, "rect", $"{child.Name} ({Language}) has no room in a parent of {item.Width:0} by {item.Height:0}");
            // One child without room is enough to report the group.
            return;
        }
    }

    /// <summary>
    /// Searches depth-first and stops at the first Text, even if that one is hidden or empty.
    /// </summary>
    private static bool HasWords(SceneObject item)
    {
        if (item.Get<Text>() is not null) return true;
        foreach (var child in item.Children)
            if (HasWords(child)) return true;
        return false;
    }

    private void CheckControl(Control control)
    {
        var item = control.Object;
        // Rows farther down in a list can be reached by scrolling.
        if (item.Parent?.GetInParents<ScrollView>() is null && item.OutOfReach is { } reason) Add(item, "rect", $"{item.Name} can't be pressed: it {reason}");
        // Other controls on the object don't count as handlers, because the button is a control
        // itself.
        if (control is Button { Bound: false } && !item.Behaviours.Any(static b => b is not Control and (IPointerDown or IPointerUp or IPointerClick)))
            Add(item, "onClick", $"nothing happens when {item.Name} is pressed");
        // Enter closes the window without a choice only where Accept is set and equals Cancel.
        if (control is InputField { MultiLine: false } && item.GetInParents<Dialog>() is { Accept: { } accept } dialog && accept == dialog.Cancel)
            Add(item, $"{item.Name} is in a window that Enter closes, but players also press Enter when they have finished typing: the window needs accept=\"\"");
        if (control is Button or Toggle && !HasWords(item) && Tip.Find(item) is null) Add(item, "tip", $"{item.Name} has neither words nor a tip that says what it does");
    }
}
