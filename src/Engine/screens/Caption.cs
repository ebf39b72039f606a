namespace Quorvel.Engine;

/// <summary>
/// Shows a text from the language tables. In an input field, it is the hint that is shown while the field is empty. After a change of the language,
/// call <see cref="Screens.ShowTexts()"/> to update the text.
/// </summary>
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
