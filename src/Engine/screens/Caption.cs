namespace Quorvel.Engine;

/// <summary>
/// Shows a text from the language tables, or a hint in an empty field. When the language changes, the text changes with it: see <see
/// cref="Screens.ShowTexts()"/>.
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
