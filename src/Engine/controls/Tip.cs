namespace Quorvel.Engine;

/// <summary>What a picture or button without words is called: shown when the mouse rests on it or on something in it.</summary>
public sealed class Tip : Behaviour
{
    /// <summary>The text's key in the language tables.</summary>
    public string Key { get; set; } = "";

    /// <summary>In place of a key, for what has a name of its own.</summary>
    public string Value { get; set; } = "";

    public string Words => Value != "" || Key == "" ? Value : Stage.Screens.Translate(Key);
}
