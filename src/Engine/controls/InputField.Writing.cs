using System.Text;

namespace Quorvel.Engine;

/// <summary>Typed, composed and pasted text, and the keys that move the caret and delete text.</summary>
public sealed partial class InputField
{
    /// <summary>The most characters that can be pasted at once: more than anybody writes, but too few to delay a frame.</summary>
    private const int LongestPaste = 10_000;

    /// <summary>The invisible character that joins two signs to one emoji.</summary>
    private const char Joiner = '\u200D';

    /// <summary>The text that an input method is still composing at the caret.</summary>
    private string composed = "";
    private int composedCaret;

    /// <summary>The last emoji that was removed, as far as it has arrived.</summary>
    private string removed = "";

    /// <summary>The horizontal position that the caret keeps while it moves up and down. In a shorter line, it goes to the end.</summary>
    private float? column;

    internal override bool TakesArrows => true;

    internal void Type(string typed)
    {
        Compose("", 0);
        Put(typed);
    }

    internal void Compose(string what, int caret) => Compose(what, caret, keep: false);

    internal override bool OnKey(Key key, bool again)
    {
        var keyboard = Stage.Keyboard;
        var alt = keyboard.IsDown(Key.Alt);
        // On many keyboards, Ctrl together with Alt types characters.
        if (keyboard.Shortcut && !alt && OnShortcut(key)) return true;
        if (key is not (Key.Up or Key.Down)) column = null;
        var words = keyboard.IsDown(Key.Control) || alt;
        var toEnds = keyboard.IsDown(Key.Command);
        var caret = text.Caret;
        switch (key)
        {
            case Key.Tab:
            case >= Key.F1 and <= Key.F12:
                return false;
            case Key.Enter when multiLine:
                Put("\n");
                return true;
            case Key.Enter or Key.Escape:
                if (!again) keyboard.Focus(null);
                return again;
            case Key.Backspace:
                Edit(text.Delete(toEnds ? LineStart : words ? text.PreviousWord(caret) : text.Previous(caret)));
                return true;
            case Key.Delete:
                Edit(text.Delete(words ? text.NextWord(caret) : text.Next(caret)));
                return true;
            case Key.Left or Key.Right:
                var forward = key == Key.Right != RunsLeft;
                if (toEnds) MoveCaret(forward ? LineEnd : LineStart);
                else if (words) MoveCaret(forward ? text.NextWord(caret) : text.PreviousWord(caret));
                else if (text.Start != text.End && !keyboard.Shift) MoveCaret(forward ? text.End : text.Start);
                else Step(key == Key.Right, forward);
                return true;
            case Key.Home:
                MoveCaret(words ? 0 : LineStart);
                return true;
            case Key.End:
                MoveCaret(words ? Value.Length : LineEnd);
                return true;
            case Key.Up:
                MoveCaret(toEnds ? 0 : LineAway(-1));
                return true;
            case Key.Down:
                MoveCaret(toEnds ? Value.Length : LineAway(1));
                return true;
            default:
                return true;
        }
    }

    private bool OnShortcut(Key key)
    {
        switch (key)
        {
            case Key.A:
                text.Select(0, Value.Length);
                ShowCaret();
                return true;
            case Key.C:
                Copy();
                return true;
            case Key.X:
                if (Copy()) Edit(text.Delete(text.Caret));
                return true;
            case Key.V:
                Put(Stage.Clipboard.Text);
                return true;
            case Key.Z:
                Edit(Stage.Keyboard.Shift ? text.Redo() : text.Undo());
                return true;
            case Key.Y:
                Edit(text.Redo());
                return true;
            default:
                return false;
        }
    }

    /// <summary>Moves the caret by one character to the left or right on the screen, whichever way the text runs.</summary>
    private void Step(bool right, bool forward)
    {
        var (place, ahead) = (text.Caret, text.Ahead);
        if (!IsMixed) place = forward ? text.Next(place) : text.Previous(place);
        else if (label!.Step(ref place, ref ahead, right)) place = ahead ? place : text.Next(text.Previous(place));
        else if (forward ? LineEnd < Value.Length : LineStart > 0) place = forward ? text.Next(LineEnd) : text.Previous(LineStart);
        MoveCaret(place, ahead);
    }

    private void MoveCaret(int to, bool ahead = false)
    {
        text.MoveTo(to, Stage.Keyboard.Shift, ahead);
        ShowCaret();
    }

    private bool Copy()
    {
        if (masked || text.Start == text.End) return false;
        Stage.Clipboard.Text = text.Selected;
        return true;
    }

    private void Put(string typed)
    {
        typed = Clean(typed);
        if (!masked) typed = Filter(typed);
        if (typed != "") Edit(text.Insert(typed, Limit));
    }

    /// <summary>Windows reports the signs of an emoji one after another. Each of them has to go, even if it could stay without the others.</summary>
    private string Filter(string typed)
    {
        var filter = Stage.Keyboard.Filter;
        var kept = filter(typed);
        if (kept == "")
        {
            var before = text.Previous(text.Caret);
            if (Value.AsSpan(0, text.Caret).EndsWith(Joiner) && filter(Value[before..text.Caret] + typed) == "") Edit(text.Delete(before));
            removed = typed;
            return "";
        }
        var whole = removed + typed;
        kept = filter(whole);
        removed = kept == "" ? whole : "";
        return kept;
    }

    private void Compose(string what, int caret, bool keep)
    {
        if (composed == "" && what == "") return;
        if (composed == "" && text.Start != text.End) Edit(text.Delete(text.Caret));
        var before = composed;
        (composed, composedCaret) = (what, Math.Clamp(caret, 0, what.Length));
        if (keep) Put(before);
        ShowText();
    }

    private void Edit(bool changed)
    {
        ShowText();
        if (changed) Changed?.Invoke(Value);
    }

    /// <summary>Removes control characters and, in a field for numbers, everything but digits. A field with one line turns line breaks into spaces.</summary>
    private string Clean(string typed)
    {
        if (typed.Length > LongestPaste) typed = typed[..(char.IsHighSurrogate(typed[LongestPaste - 1]) ? LongestPaste - 1 : LongestPaste)];
        if (Digits) return string.Concat(typed.Where(char.IsDigit).Select(digit => (int)char.GetNumericValue(digit)));
        if (!typed.Any(static character => char.IsControl(character) || character is '\u2028' or '\u2029')) return typed;
        var clean = new StringBuilder(typed.Length);
        foreach (var character in typed.ReplaceLineEndings("\n"))
            if (character is '\n') clean.Append(multiLine ? '\n' : ' ');
            else if (character is '\t') clean.Append(' ');
            else if (!char.IsControl(character)) clean.Append(character);
        return clean.ToString();
    }
}
