namespace Quorvel.Engine;

/// <summary>Text that the player writes.</summary>
public sealed class InputField : Control
{
    /// <summary>Told of every change, by hand or by code.</summary>
    public new event Action<string>? Changed;

    /// <summary>Told when the field loses the focus or takes Enter, before a pressed button's handlers run.</summary>
    public event Action<string>? EndEdit;

    public string Value { get; set; } = "";

    /// <summary>Shown while the field is empty.</summary>
    public string Placeholder { get; set; } = "";

    /// <summary>Shows dots, and copies nothing.</summary>
    public bool Masked { get; set; }

    /// <summary>The most characters, as players count them; 0 is no limit.</summary>
    public int Limit { get; set; }

    public bool MultiLine { get; set; }

    /// <summary>Has the last word on text before it is put in by hand: gives back what may stay of it.</summary>
    public Func<string, string>? Filter { get; set; }

    public void SetSilently(string value)
    {
        Changed?.Invoke(value);
        EndEdit?.Invoke(value);
    }

    internal void Type(string text) { }
    internal void Compose(string text, int caret) { }
}
