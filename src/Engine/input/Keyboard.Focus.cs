using System.Numerics;

namespace Quorvel.Engine;

/// <summary>The control that has the focus, and what Tab, Enter and Escape do in the topmost dialog.</summary>
public sealed partial class Keyboard
{
    private readonly List<Dialog> dialogs = [];

    /// <summary>The control after which Tab continues, even if it no longer has the focus.</summary>
    private Control? last;

    /// <summary>The control that receives typed text and keys.</summary>
    public Control? Focused { get; private set; }

    /// <summary>
    /// True after the player has moved the focus with the keyboard: only then is the control marked, and only then do Enter and Space press it.
    /// </summary>
    public bool ShowsFocus { get; private set; }

    private bool TakesArrows => Focused is InputField || (ShowsFocus && Focused is { TakesArrows: true });

    /// <summary>Gives the focus to a control; null takes it from the one that has it. An input field that loses the focus ends its edit.</summary>
    public void Focus(Control? control) => Focus(control, ShowsFocus);

    internal void Focus(Control? control, bool shows)
    {
        if (control is { CanFocus: false }) control = null;
        var before = Focused;
        var showed = ShowsFocus;
        (Focused, ShowsFocus) = (control, shows);
        if (control is not null) last = control;
        if (before == control)
        {
            if (showed != shows) control?.Show();
            return;
        }
        if (before is not null) Stage.Guard(before, static c => ((Control)c).OnFocusLost());
        // If a field lost the focus, a handler of its EndEdit may have moved the focus elsewhere.
        if (control is not null && Focused == control) Stage.Guard(control, static c => ((Control)c).OnFocusGot());
    }

    /// <summary>Forgets all controls, because their scene has ended.</summary>
    internal void Forget()
    {
        Focus(null);
        last = null;
    }

    internal void FocusByPointer(SceneObject? hit)
    {
        var control = hit?.GetInParents<Control>();
        if (control is not ScrollBar) Focus(control, shows: false);
    }

    internal void Opened(Dialog dialog)
    {
        dialogs.Add(dialog);
        if (Focused is null || Focused.Object.IsBelow(dialog.Object)) return;
        if (ShowsFocus || Focused is InputField) dialog.FocusBefore = Focused;
        Focus(null);
    }

    internal void Closed(Dialog dialog)
    {
        dialogs.Remove(dialog);
        // Whoever was typing goes on where he was. If the field were marked, its whole text would be selected, and the next letter would replace it.
        if (dialog.FocusBefore is { CanFocus: true } before && Focused?.Object.IsBelow(dialog.Object) != false) Focus(before, ShowsFocus && before is not InputField);
        dialog.FocusBefore = null;
    }

    /// <summary>Handles a key, and returns true if a control or a dialog had a use for it.</summary>
    private bool Take(Key key, bool again)
    {
        var control = Focused;
        if (control is not null && (ShowsFocus || control is InputField) && control.OnKey(key, again)) return true;
        switch (key)
        {
            case Key.Tab:
                MoveFocus(Shift ? -1 : 1);
                return true;
            case Key.Enter when !again:
                return PressFor(TopDialog?.Accept) || control is InputField;
            case Key.Escape when !again:
                return TopDialog is { } dialog && (PressFor(dialog.Cancel) || dialog.PressEscape()) || control is InputField;
            default:
                return false;
        }
    }

    private bool PressFor(Button? button)
    {
        if (button is not { Destroyed: false }) return false;
        if (button.CanFocus) button.PressByKey();
        return true;
    }

    public Dialog? TopDialog
    {
        get
        {
            Dialog? top = null;
            foreach (var dialog in dialogs)
                if (top is null || stage.IsAbove(dialog.Object, top.Object)) top = dialog;
            return top;
        }
    }

    private void MoveFocus(int step)
    {
        var order = new List<Control>();
        Collect(TopDialog?.Object ?? stage.Top, order, insideView: false);
        if (order.Count == 0) return;
        var at = last is null ? -1 : order.IndexOf(last);
        var next = order[at < 0 ? (step > 0 ? 0 : order.Count - 1) : (at + step + order.Count) % order.Count];
        Focus(next, shows: true);
        for (var item = next.Object; item is not null; item = item.Parent) item.Parent?.GetInParents<ScrollView>()?.ScrollTo(next.Object);
    }

    private readonly record struct Stop(SceneObject Item, Vector2 UpperLeft, float Bottom);

    private static readonly Comparer<Stop> rightward = Comparer<Stop>.Create(static (a, b) => a.UpperLeft.X.CompareTo(b.UpperLeft.X));
    private static readonly Comparer<Stop> leftward = Comparer<Stop>.Create(static (a, b) => b.UpperLeft.X.CompareTo(a.UpperLeft.X));

    /// <summary>
    /// Collects the controls inside an object in reading order: row by row, from left to right or, in a mirrored screen, from right to left. The
    /// controls in a scroll view stay together, at the place of the view.
    /// </summary>
    private void Collect(SceneObject root, List<Control> order, bool insideView)
    {
        var stops = new List<Stop>();
        Find(root, stops, insideView);
        stops.Sort(static (a, b) => b.UpperLeft.Y.CompareTo(a.UpperLeft.Y));
        for (var from = 0; from < stops.Count;)
        {
            var bottom = stops[from].Bottom;
            var to = from + 1;
            while (to < stops.Count && (stops[to].UpperLeft.Y + stops[to].Bottom) / 2 > bottom) to++;
            stops.Sort(from, to - from, stops[from].Item.Mirrored ? leftward : rightward);
            for (; from < to; from++)
                if (stops[from].Item.Get<ScrollView>() is { Content: { } content }) Collect(content, order, insideView: true);
                else order.Add(stops[from].Item.Get<Control>()!);
        }
    }

    private void Find(SceneObject item, List<Stop> stops, bool insideView)
    {
        foreach (var child in item.Children)
        {
            if (!child.ActiveInScene) continue;
            var view = child.Get<ScrollView>() is not null;
            if (view || (child.Get<Control>() is { CanFocus: true, IsTabStop: true } && (insideView || Reachable(child))))
                stops.Add(new Stop(child, child.ScreenPoint(0, 1), child.ScreenPoint(0, 0).Y));
            if (!view) Find(child, stops, insideView);
        }
    }

    private bool Reachable(SceneObject item) => stage.At(item.ScreenPoint()) is { } hit && hit.IsBelow(item);
}
