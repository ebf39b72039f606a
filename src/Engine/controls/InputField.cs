namespace Quorvel.Engine;

/// <summary>A field for text that the player types.</summary>
public sealed partial class InputField : Control
{
    private readonly EditedText text = new();
    private string placeholder = "";
    private bool masked;
    private bool multiLine;

    public InputField() => Sound = "";

    /// <summary>Raised for every change by the player or by code, except for those made by <see cref="SetSilently"/>.</summary>
    public event Action<string>? Changed;

    /// <summary>
    /// Raised when the field loses the focus, for instance because the player has pressed Enter. If he has pressed a button instead, the button's
    /// handlers are called after this event.
    /// </summary>
    public event Action<string>? EndEdit;

    public string Value
    {
        get => text.Value;
        set
        {
            if (text.Value == (value ?? "")) return;
            SetSilently(value!);
            Changed?.Invoke(Value);
        }
    }

    /// <summary>Shown while the field is empty.</summary>
    public string Placeholder
    {
        get => placeholder;
        set
        {
            if (placeholder == value) return;
            placeholder = value ?? "";
            ShowText();
        }
    }

    /// <summary>Shows dots in place of the text, and keeps it from being copied.</summary>
    public bool Masked
    {
        get => masked;
        set
        {
            if (masked == value) return;
            masked = value;
            ShowText();
        }
    }

    /// <summary>How many characters can be typed. An emoji counts as one character. 0 means no limit.</summary>
    public int Limit { get; set; }

    /// <summary>If true, only digits can be typed, and those of other scripts become 0 to 9.</summary>
    public bool Digits { get; set; }

    /// <summary>If true, Enter begins a new line.</summary>
    public bool MultiLine
    {
        get => multiLine;
        set
        {
            if (multiLine == value) return;
            multiLine = value;
            ShowText();
        }
    }

    /// <summary>Changes the value without raising an event.</summary>
    public void SetSilently(string value)
    {
        value ??= "";
        if (text.Value == value) return;
        composed = "";
        text.Reset(value);
        ShowText();
    }

    internal override void OnFocusGot()
    {
        // When the player gets here with Tab, the text is selected, ready to be replaced.
        if (Stage.Keyboard.ShowsFocus) text.Select(0, Value.Length);
        StartBlinking();
        ShowText();
    }

    internal override void OnFocusLost()
    {
        Compose("", 0, keep: true);
        text.MoveTo(text.Caret, select: false);
        blinking?.Stop();
        Stage.Platform.EndTextInput();
        ShowText();
        EndEdit?.Invoke(Value);
    }
}
