namespace Quorvel.Engine;

/// <summary>Shows a text of the language tables, in the language of the moment at which it is shown.</summary>
public sealed class Caption : Behaviour
{
    public string Key { get; set; } = "";

    public override void OnEnabled()
    {
        if (Key != "" && Get<Text>() is { } text) text.Value = Stage.Screens.Translate(Key);
    }
}
