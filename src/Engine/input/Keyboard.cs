namespace Quorvel.Engine;

/// <summary>Held keys, the two axes for moving about, typed text, and the control that the keys go to.</summary>
public sealed class Keyboard(Stage stage)
{
    /// <summary>The control that typed text and the keys Enter and Space go to.</summary>
    public Control? Focused { get; private set; }

    /// <summary>True after the focus was moved by keys: only then it is marked.</summary>
    public bool ShowsFocus { get; private set; }

    /// <summary>Left and right arrows, A and D: from -1 to 1, 0 while a field has the focus.</summary>
    public float Horizontal { get; private set; }

    /// <summary>Down and up arrows, S and W: from -1 to 1, 0 while a field has the focus.</summary>
    public float Vertical { get; private set; }

    /// <summary>A key that nothing else took: for shortcuts of the game.</summary>
    public event Action<Key>? Pressed;

    public bool IsDown(Key key) => false;

    /// <summary>Called again while a key is held, as the system repeats it.</summary>
    public void KeyDown(Key key) { _ = stage; Pressed?.Invoke(key); }

    public void KeyUp(Key key) { }

    /// <summary>Text that is ready to be put in.</summary>
    public void Type(string text) { }

    /// <summary>Text that an input method is still composing; empty ends it.</summary>
    /// <param name="text">All of the composed text so far.</param>
    /// <param name="caret">The caret's place in it.</param>
    public void Compose(string text, int caret) { }

    /// <summary>Gives the focus to a control, or to none. A field that loses it ends its edit first.</summary>
    public void Focus(Control? control) { }
}
