namespace Quorvel.Engine;

/// <summary>
/// Finds what is wrong with built screens: styles, pictures, sounds and texts that don't exist, and handlers that fail. On open screens, it
/// also finds texts that don't fit or can't be read, and controls that can't be pressed or that do nothing.
/// </summary>
public sealed partial class ScreenCheck
{
    private readonly Stage stage;
    private readonly HashSet<string> reported = [];

    /// <summary>All faults, each with the <see cref="LookName"/> under which it was first found.</summary>
    private readonly Dictionary<ScreenFault, string> faults = [];
    private SceneObject? looked;

    public ScreenCheck(Stage stage)
    {
        this.stage = stage;
        stage.Failed += (behaviour, exception) =>
            Add(behaviour.Object, $"{behaviour.GetType().Name} failed: {exception.GetType().Name}: {exception.Message}{FirstPlace(exception)}");
    }

    /// <summary>The name of the game's current language. Messages about texts contain it.</summary>
    public string Language { get; set; } = "";

    /// <summary>The screen that a test is showing and the state it is in, such as "chatUI empty". The messages of faults contain it.</summary>
    public string LookName { get; set; } = "";

    /// <summary>All faults found so far, including those of the screen files.</summary>
    public IEnumerable<ScreenFault> Faults => stage.Screens.Faults.Concat(faults.Select(static found =>
        found.Value == "" ? found.Key : found.Key with { Message = $"{found.Key.Message} (in the look \"{found.Value}\")" }));

    /// <summary>
    /// Adds a fault that the game itself has found, such as a text that is missing from the tables. The same fault is counted only once.
    /// </summary>
    /// <param name="message">What is wrong.</param>
    /// <param name="at">The object that is wrong. Null stands for the one that is being checked or, between checks, for the open screen.</param>
    public void Report(string message, SceneObject? at = null)
    {
        if (reported.Add(message)) Add(at ?? looked ?? stage.Screens.All.Values.LastOrDefault(static s => s.ActiveInScene), message);
    }

    /// <summary>
    /// Finds screens that nothing else refers to, and fields that are marked as optional although the object that they refer to exists on
    /// another screen.
    /// </summary>
    public void CheckReferences()
    {
        foreach (var fault in stage.Screens.Loose) faults.TryAdd(fault, "");
    }

    /// <summary>Checks everything that an element and its children refer to by name, in the game's current language.</summary>
    public void CheckNames(SceneObject item)
    {
        ReadNames(item);
        looked = null;
    }

    /// <summary>Checks a screen in its current state. If it isn't open, it is opened first.</summary>
    public void Look(SceneObject screen)
    {
        looked = screen;
        var hidden = new List<SceneObject>();
        for (var at = screen; at.Parent is not null; at = at.Parent)
            if (!at.Active) hidden.Add(at);
        hidden.ForEach(static item => item.Active = true);
        for (var i = 0; i < 3; i++) stage.Advance(Clock.FrameLength);
        CheckShown(screen);
        CheckReadable(screen);
        hidden.ForEach(static item => item.Active = false);
        looked = null;
    }

    private void Add(SceneObject item, string attribute, string message) => Add(item, item.Markup?.FaultAt(attribute, message) ?? Place(item, $"{item.Name}: {message}"));

    private void Add(SceneObject? item, string message) => Add(item, Place(item, message));

    /// <summary>Adds a fault. If it is in a template, the message also says where that template is used, since it may fail only there.</summary>
    private void Add(SceneObject? item, ScreenFault fault)
    {
        if (item?.SourceInScreen is { Length: > 0 } user && !user.StartsWith(fault.File + ":", StringComparison.Ordinal)) fault = fault with { Message = $"{fault.Message}, used at {user}" };
        faults.TryAdd(fault, LookName);
    }

    private static ScreenFault Place(SceneObject? item, string message)
    {
        while (item is { Markup: null }) item = item.Parent;
        return item?.Markup?.Fault(message) ?? new ScreenFault("", 0, message);
    }

    private static string FirstPlace(Exception exception) =>
        exception.StackTrace?.Split('\n').FirstOrDefault(line => line.Contains(" in ", StringComparison.Ordinal)) is { } line ? $" ({line.Trim()})" : "";
}
