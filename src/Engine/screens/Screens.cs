namespace Quorvel.Engine;

/// <summary>
/// Builds the scene that the packaged files describe: "Root" and all screens, each from a file of its own. All screens are built before the first
/// one is shown, so that they can refer to each other.
/// </summary>
public sealed partial class Screens(Stage stage)
{
    private const string Folder = "Screens";

    private readonly Dictionary<string, Markup> files = [];
    private readonly SortedDictionary<string, SceneObject> screens = new(StringComparer.Ordinal);
    private readonly List<ScreenFault> faults = [];
    private Task? preparing;

    /// <summary>Returns the text of a key in the player's language.</summary>
    public Func<string, string> Translate { get; set; } = key => key;

    /// <summary>Returns what the picture of a sprite is called in the player's language, or "" if it has no name.</summary>
    public Func<string, string> NameOf { get; set; } = _ => "";

    /// <summary>
    /// Changes all fixed texts to the current language. Hidden ones are changed when they are shown. Numbers in other texts are written as in that language, too.
    /// </summary>
    public void ShowTexts()
    {
        ShowTexts(stage.Top);
        stage.Top.ChangeSides();
    }

    private static void ShowTexts(SceneObject item)
    {
        if (!item.ActiveInScene) return;
        if (item.Get<Caption>() is { Running: true } caption) caption.OnEnabled();
        foreach (var child in item.ChildList) ShowTexts(child);
    }

    /// <summary>
    /// Returns a text as it is written in the player's language. The second argument is true if a player typed the text.
    /// </summary>
    public Func<string, bool, string> Arrange { get; set; } = static (text, _) => text;

    /// <summary>True when the player's language is read from the right, so that popups are mirrored.</summary>
    public bool FromRight
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            stage.Top.ChangeSides();
        }
    }

    /// <summary>
    /// Registers an assembly, so that screen files can use its behaviors. They must be in the namespace that has the assembly's name.
    /// </summary>
    public static void Register(System.Reflection.Assembly assembly) => BehaviourClass.Register(assembly);

    /// <summary>Starts to read the packaged files on another thread. If this isn't called, <see cref="Build(SceneObject)"/> does it.</summary>
    public Task Prepare() => preparing ??= Task.Run(() =>
    {
        var packaged = Resources.Reading(Folder, () => new Packaged(new Screens(stage)));
        foreach (var (name, markup) in packaged.Files) files.TryAdd(name, markup);
        foreach (var (name, markup) in packaged.Templates) templates.TryAdd(name, markup);
        faults.Clear();
        faults.AddRange(packaged.Faults);
    });

    /// <summary>
    /// Builds everything that the packaged files describe. "Root" must be hidden meanwhile, because the game begins when it is shown. Each step
    /// returns the share of the work that is done. Faulty parts of a file are logged and left out.
    /// </summary>
    public IEnumerable<float> Build(SceneObject root)
    {
        Prepare().Wait();
        preparing = null;
        foreach (var share in BuildFiles(root)) yield return share;
        foreach (var fault in Faults) Log.Error(fault.ToString());
    }

    /// <summary>All faults found in the files when they were last built, sorted by file and line.</summary>
    public IReadOnlyList<ScreenFault> Faults => [.. faults.Distinct().OrderBy(f => f.File, StringComparer.Ordinal).ThenBy(f => f.Line)];

    /// <summary>Builds what the given files describe. Faulty parts are left out, but not logged: see <see cref="Faults"/>.</summary>
    public IEnumerable<float> Build(SceneObject root, IEnumerable<(string Name, byte[] Content)> sources)
    {
        Read(sources);
        return BuildFiles(root);
    }

    /// <summary>The content of the packaged files. They are read once, for the first <see cref="Stage"/>, and later stages share the result.</summary>
    private sealed class Packaged
    {
        public Packaged(Screens reader)
        {
            reader.Read(Resources.In(Folder).Select(path => (Path.GetFileName(path), Resources.Bytes(path)!)));
            (Files, Templates, Faults) = ([.. reader.files], [.. reader.templates], [.. reader.faults]);
        }

        public KeyValuePair<string, Markup>[] Files { get; }
        public KeyValuePair<(string File, string Name), Markup>[] Templates { get; }
        public ScreenFault[] Faults { get; }
    }

    private void Read(IEnumerable<(string Name, byte[] Content)> sources)
    {
        faults.Clear();
        foreach (var (name, content) in sources)
            if (!files.ContainsKey(Path.GetFileNameWithoutExtension(name)) && Markup.Read(name, content, faults) is { } markup)
                Keep(Path.GetFileNameWithoutExtension(name), markup);
        // This loops over a copy, since templates may be added to the files meanwhile.
        foreach (var (name, markup) in files.ToList())
            if (name == "Root" || markup.Kind == "Screen") Plan(markup);
    }

    private IEnumerable<float> BuildFiles(SceneObject root)
    {
        yield return 0.1f;
        var binder = new Binder(faults);
        root.OpensScope = true;
        if (files.TryGetValue("Root", out var described)) Furnish(root, described, ObjectPlan.Of(described, faults), binder);
        else if (root.Get<Layer>() is null) root.Add<Layer>();

        screens.Clear();
        var wanted = files.Where(f => f.Value.Kind == "Screen").ToList();
        foreach (var (name, _) in wanted)
        {
            Open(name, root, binder);
            yield return 0.1f + 0.8f * screens.Count / wanted.Count;
        }
        binder.Bind();
        Loose = binder.Loose(screens.Values);
    }

    /// <summary>The faults that <see cref="Binder.Loose"/> found when the screens were last built.</summary>
    internal IEnumerable<ScreenFault> Loose { get; private set; } = [];

    /// <summary>Finds an object by its screen and name, such as "loginUI/loginBtn", even if it is hidden. Returns null if there is none.</summary>
    public SceneObject? Find(string path) => Names.Find(stage.Top, path);

    internal SceneObject? Screen(string name) => screens.GetValueOrDefault(name);

    public IReadOnlyDictionary<string, SceneObject> All => screens;

    internal SceneObject Instantiate(string path, SceneObject parent)
    {
        if (!TryFindTemplate(parent.Markup?.File ?? "", path, out var template)) throw new ArgumentException($"there is no template {path}");
        var known = faults.Count;
        var binder = new Binder(faults);
        var item = Build(template, parent, binder);
        binder.Bind();
        if (item is null || faults.Count > known)
        {
            item?.Destroy();
            var found = faults[known..];
            faults.RemoveRange(known, found.Count);
            throw new ScreenException(found);
        }
        item.Active = item.Markup!.Plan!.Active;
        return item;
    }

    /// <summary>Builds a screen on its sheet. The attribute "in" names the sheet: an object on "Root", such as "popups", or another screen.</summary>
    private SceneObject? Open(string name, SceneObject root, Binder binder)
    {
        if (screens.TryGetValue(name, out var ready)) return ready;
        if (!files.TryGetValue(name, out var markup) || markup.Kind != "Screen") return null;
        if (markup["name"] != name) faults.Add(markup.FaultAt("name", $"a screen must have the name of its file, \"{name}\""));
        var sheet = markup["in"] ?? "screens";
        // If the sheet is another screen or a part of one ("bankUI/pages"), that screen is built first.
        if (sheet != name) Open(sheet.Split('/')[0], root, binder);
        var parent = files.ContainsKey("Root") ? Names.Find(root, sheet) : root;
        if (parent is null) faults.Add(markup.FaultAt("in", $"there is no sheet or screen \"{sheet}\"{Guess.Of(sheet, files.Keys)}"));
        return screens[name] = Build(markup, parent ?? root, binder)!;
    }

    private SceneObject? Build(Markup markup, SceneObject parent, Binder binder)
    {
        if (markup.Kind is "Do" or "Template") return null;
        if (FindUses(markup) is { } uses) return markup.Repeats ? BuildAll(uses, parent, binder) : BuildUse(uses[0], markup, parent, binder);
        var plan = ObjectPlan.Of(markup, faults);
        // An object that is added to a visible scene stays hidden until all its fields are set.
        var item = new SceneObject(stage, plan.Name, parent) { Active = plan.Active && !parent.ActiveInScene, Markup = markup, OpensScope = markup.Kind == "Screen" };
        if (markup.Kind == "Screen")
        {
            item.Active = false;
            item.Size = markup["in"]?.Contains('/') == true ? parent.Size : new(View.DesignWidth, View.DesignHeight);
        }
        else
        {
            plan.Place(item);
        }
        Furnish(item, markup, plan, binder);
        // The screen's elements are placed while it has the size of the design. From here on, it has the size of the view.
        if (markup.Kind == "Screen") BoxPlace.Fill.Apply(item);
        return item;
    }

    private SceneObject? BuildAll(Markup[] items, SceneObject parent, Binder binder)
    {
        foreach (var item in items) Build(item, parent, binder);
        return null;
    }

    private void Furnish(SceneObject item, Markup markup, ObjectPlan plan, Binder binder)
    {
        foreach (var part in plan.Parts)
        {
            try
            {
                var behaviour = part.Build(item);
                if (part.NeedsBinding) binder.Add(behaviour, part);
            }
            catch (Exception exception)
            {
                faults.Add(markup.Fault($"{part.Class.Type.Name} can't be made: {exception.GetBaseException().Message}"));
            }
        }
        if (markup.Kind == "Text" && item.Parent?.Get<Control>() is { } control) DressLabel(item.Get<Text>()!, control, markup);
        if (plan.Label is { } label) Build(label, item, binder);
        foreach (var child in markup.Children) Build(child, item, binder);
    }

    /// <summary>
    /// Sets the look of a control's label from the control's style, unless the text has a look of its own. The text shrinks in languages that
    /// need more space.
    /// </summary>
    private static void DressLabel(Text text, Control control, Markup markup)
    {
        if (markup["style"] is null && control.Style != "") text.Style = control.Style;
        if (markup["align"] is null) text.Align = control.LabelAlign;
        if (markup["fit"] is null) text.Fit = true;
        text.BlocksPointer = false;
        if (markup["rect"] is not null || markup["anchor"] is not null) return;
        var (room, size) = (control.LabelRoom, control.Object.Size);
        text.Object.PlaceBox(room.Left, room.Top, size.X - room.Left - room.Right, size.Y - room.Top - room.Bottom, Anchor.Fill);
    }
}
