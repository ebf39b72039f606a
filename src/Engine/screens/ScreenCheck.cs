namespace Quorvel.Engine;

/// <summary>
/// Finds what is wrong with built screens beyond their structure: looks, pictures and sounds that don't exist, and, by opening each
/// screen, handlers that fail, texts that no table has and texts that don't fit their boxes.
/// </summary>
public sealed class ScreenCheck
{
    private readonly Stage stage;
    private readonly HashSet<ScreenFault> faults = [];
    private SceneObject? open;
    private string language = "";

    public ScreenCheck(Stage stage)
    {
        this.stage = stage;
        stage.Failed += (behaviour, exception) =>
            faults.Add(Place(behaviour.Object, $"{behaviour.GetType().Name} failed: {exception.GetType().Name}: {exception.Message}"));
    }

    public IEnumerable<ScreenFault> Faults => stage.Screens.Faults.Concat(faults).OrderBy(f => f.File, StringComparer.Ordinal).ThenBy(f => f.Line);

    /// <summary>To be told when the game asks for a text that no table has.</summary>
    public void MissText(string key) => faults.Add(Place(open, $"there is no text \"{key}\""));

    public void CheckLooks()
    {
        foreach (var child in stage.Top.Children) CheckLooks(child);
    }

    /// <summary>Shows each screen for a moment, alone, in the language that the game speaks now.</summary>
    public void OpenAll(string language)
    {
        this.language = language;
        foreach (var screen in stage.Screens.All.Values)
        {
            open = screen;
            var hidden = new List<SceneObject>();
            for (var at = screen; at.Parent is not null; at = at.Parent)
                if (!at.Active) hidden.Add(at);
            hidden.ForEach(static item => item.Active = true);
            stage.Advance(Clock.FrameLength);
            CheckTexts(screen);
            hidden.ForEach(static item => item.Active = false);
        }
        open = null;
    }

    private void CheckLooks(SceneObject item)
    {
        foreach (var behaviour in item.Behaviours)
        {
            switch (behaviour)
            {
                case Image { SpriteName: not "" } image when stage.Sprites.Find(image.SpriteName) is null:
                    Add(item, "sprite", $"there is no sprite \"{image.SpriteName}\"");
                    break;
                case Panel panel:
                    CheckStyle(item, panel.Style);
                    break;
                case Text text:
                    CheckStyle(item, text.Style);
                    break;
                case Control control:
                    CheckStyle(item, control.Style);
                    if (control.Sound != "" && !Sound.Has(control.Sound)) Add(item, "sound", $"there is no sound \"{control.Sound}\"");
                    break;
            }
        }
        foreach (var child in item.Children) CheckLooks(child);
    }

    private void CheckStyle(SceneObject item, string style)
    {
        if (style != "" && !stage.Theme.Has(style)) Add(item, "style", $"there is no style \"{style}\"");
    }

    private void CheckTexts(SceneObject item)
    {
        if (!item.ActiveInScene || item.Get<Text>() is { Overflows: true } text && Report(text)) return;
        foreach (var child in item.Children) CheckTexts(child);
    }

    private bool Report(Text text)
    {
        Add(text.Object, "rect", $"\"{text.Value}\" ({language}) doesn't fit its box of {text.Object.Width:0} by {text.Object.Height:0}");
        return false;
    }

    private void Add(SceneObject item, string attribute, string message)
    {
        if (item.Markup is { } markup) faults.Add(markup.FaultAt(attribute, $"{attribute}: {message}"));
        else faults.Add(Place(item, message));
    }

    private static ScreenFault Place(SceneObject? item, string message)
    {
        while (item is { Markup: null }) item = item.Parent;
        return item?.Markup?.Fault(message) ?? new ScreenFault("", 0, message);
    }
}
