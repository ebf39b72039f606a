namespace Quorvel.Engine;

/// <summary>The keys that are down, the two axes for moving the view, and typed text, which goes to the control that has the focus.</summary>
public sealed partial class Keyboard
{
    /// <summary>How many seconds an axis takes to go from rest to full speed.</summary>
    private const float AxisTime = 0.15f;

    private readonly Stage stage;
    private readonly bool[] down = new bool[(int)Key.Command + 1];

    /// <summary>The key that moved the focus to a field. The letter that it types must not end up in that field.</summary>
    private Key opener;

    /// <summary>The key whose press is being handled now.</summary>
    private Key handled;

    /// <summary>The control that looks pressed, and the key that presses it.</summary>
    private Control? sunk;
    private Key sunkBy;

    internal Keyboard(Stage stage) => this.stage = stage;

    /// <summary>
    /// The left and right arrows, or A and D, as a value from -1 to 1. It is 0 while a field or slider with the focus uses these keys, and while Ctrl,
    /// Cmd or Alt is down.
    /// </summary>
    public float Horizontal { get; private set; }

    /// <summary>
    /// The down and up arrows, or S and W, as a value from -1 to 1. It is 0 while a field or slider with the focus uses these keys, and while Ctrl,
    /// Cmd or Alt is down.
    /// </summary>
    public float Vertical { get; private set; }

    /// <summary>Removes from typed and pasted texts what the game can't use. Masked fields take the whole text.</summary>
    public Func<string, string> Filter { get; set; } = static text => text;

    /// <summary>Raised when a key is pressed that no control or dialog has a use for. The game's shortcuts use it.</summary>
    public event Action<Key>? Pressed;

    public bool IsDown(Key key) => down[(int)key];

    internal bool Shift => IsDown(Key.Shift);

    /// <summary>True while the key for copy, paste and similar shortcuts is down: Ctrl, or Cmd on a Mac.</summary>
    internal bool Shortcut => IsDown(Key.Control) || IsDown(Key.Command);

    /// <summary>Call this when a key goes down, and again for each repetition that the system reports while it is held.</summary>
    public void KeyDown(Key key)
    {
        if (key == Key.None) return;
        var again = down[(int)key];
        down[(int)key] = true;
        if (key >= Key.Shift) return;
        var before = Focused;
        if (!again) opener = Key.None;
        handled = key;
        try
        {
            if (!Take(key, again) && !again) Pressed?.Invoke(key);
        }
        catch (Exception exception)
        {
            Log.Error($"What the key {key} does failed", exception);
        }
        handled = Key.None;
        if (!again && Focused != before && key is Key.Space or >= Key.A and <= Key.Digit9) opener = key;
    }

    public void KeyUp(Key key)
    {
        down[(int)key] = false;
        if (opener == key) opener = Key.None;
        if (key == sunkBy) Raise();
    }

    /// <summary>Types text into the field that has the focus. Text that an input method is still composing goes to <see cref="Compose"/> instead.</summary>
    public void Type(string text)
    {
        if (opener == Key.None && Focused is InputField field) Stage.Guard(() => field.Type(text));
    }

    /// <summary>Shows text that an input method is still composing. An empty text ends the composing.</summary>
    /// <param name="text">The whole composed text so far.</param>
    /// <param name="caret">The place of the caret in the composed text.</param>
    public void Compose(string text, int caret)
    {
        if (Focused is InputField field) Stage.Guard(() => field.Compose(text, caret));
    }

    /// <summary>Releases every key, for instance when the window is no longer the active one.</summary>
    internal void Release()
    {
        Array.Clear(down);
        opener = Key.None;
        Raise();
    }

    internal void Advance(float seconds)
    {
        var free = !TakesArrows && !Shortcut && !IsDown(Key.Alt);
        Horizontal = Axis(Horizontal, free, Key.Right, Key.D, Key.Left, Key.A, seconds);
        Vertical = Axis(Vertical, free, Key.Up, Key.W, Key.Down, Key.S, seconds);
    }

    private float Axis(float value, bool free, Key more, Key more2, Key less, Key less2, float seconds)
    {
        if (!free) return 0;
        var aim = (IsDown(more) || IsDown(more2) ? 1 : 0) - (IsDown(less) || IsDown(less2) ? 1 : 0);
        if (value == aim) return value;
        if (value * aim < 0) value = 0;
        var step = seconds / AxisTime;
        return value < aim ? Math.Min(aim, value + step) : Math.Max(aim, value - step);
    }

    /// <summary>Makes the control look pressed for as long as the key that presses it is down.</summary>
    internal void Sink(Control control)
    {
        Raise();
        if (handled == Key.None) return;
        (sunk, sunkBy) = (control, handled);
        control.Held = true;
    }

    private void Raise()
    {
        if (sunk is not null) sunk.Held = false;
        (sunk, sunkBy) = (null, Key.None);
    }
}
