namespace Quorvel.Engine;

/// <summary>Shows a text of the language tables, or a hint at what to type. It follows a change of language at once: <see cref="Screens.ShowTexts()"/>.</summary>
public sealed class Caption : Behaviour
{
    public string Key { get; set; } = "";

    public override void OnEnabled()
    {
        if (Key == "") return;
        var value = Stage.Screens.Translate(Key);
        if (Get<InputField>() is { } field) field.Placeholder = value;
        else Get<Text>()?.Value = value;
    }
}
