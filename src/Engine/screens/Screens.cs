using System.Diagnostics.CodeAnalysis;

namespace Quorvel.Engine;

/// <summary>
/// The scene as the packaged files describe it: "Root" and, on its sheets, every screen, each in a file of its own.
/// All is built at once, hidden, so that screens can name and fill each other before they are shown.
/// </summary>
public sealed class Screens(Stage stage)
{
    private const string Folder = "Screens";

    private readonly Dictionary<string, Markup> files = [];
    private readonly Dictionary<(string File, string Name), Markup> templates = [];
    private readonly SortedDictionary<string, SceneObject> screens = new(StringComparer.Ordinal);
    private readonly List<ScreenFault> faults = [];

    /// <summary>Gives the text of a key in the player's language.</summary>
    public Func<string, string> Translate { get; set; } = key => key;

    /// <summary>Lets screen files name the behaviours of an assembly whose namespace is its own name.</summary>
    public static void Register(System.Reflection.Assembly assembly) => BehaviourClass.Register(assembly);

    /// <summary>
    /// Builds all that the packaged files describe on a hidden "Root": the game begins when it is shown. Each step tells the share done.
    /// Throws when anything is wrong with a file.
    /// </summary>
    public IEnumerable<float> Build(SceneObject root)
    {
        foreach (var share in Build(root, Resources.In(Folder).Select(path => (Path.GetFileName(path), Resources.Bytes(path)!)))) yield return share;
        if (faults.Count > 0) throw new ScreenException(Faults);
    }

    /// <summary>All that was wrong with the files of the last building, in their order.</summary>
    public IReadOnlyList<ScreenFault> Faults => [.. faults.Distinct().OrderBy(f => f.File, StringComparer.Ordinal).ThenBy(f => f.Line)];

    /// <summary>Builds what the files describe as far as it can.</summary>
    public IEnumerable<float> Build(SceneObject root, IEnumerable<(string Name, byte[] Content)> sources)
    {
        faults.Clear();
        foreach (var (name, content) in sources)
            if (!files.ContainsKey(Path.GetFileNameWithoutExtension(name)) && Markup.Read(name, content, faults) is { } markup)
                Keep(Path.GetFileNameWithoutExtension(name), markup);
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
    }

    /// <summary>An object by its screen and name ("loginUI/loginBtn"), hidden or not, or null.</summary>
    public SceneObject? Find(string path) => Names.Find(stage.Top, path);

    /// <summary>The screen of that name, or null.</summary>
    internal SceneObject? Screen(string name) => screens.GetValueOrDefault(name);

    /// <summary>All screens by name.</summary>
    public IReadOnlyDictionary<string, SceneObject> All => screens;

    internal SceneObject Instantiate(string path, SceneObject parent)
    {
        faults.Clear();
        if (!TryFindTemplate("", path, out var template)) throw new ArgumentException($"there is no template {path}");
        var binder = new Binder(faults);
        var item = Build(template, parent, binder);
        binder.Bind();
        if (item is null || faults.Count > 0)
        {
            item?.Destroy();
            throw new ScreenException([.. faults]);
        }
        item.Active = template.Plan!.Active;
        return item;
    }

    private void Keep(string name, Markup markup)
    {
        files[name] = markup;
        foreach (var parameter in markup.Kind == "Screen" ? markup.Parameters : []) faults.Add(markup.Fault($"nothing gives {{{parameter}}} a value"));
        foreach (var child in markup.Children)
        {
            if (child.Kind != "Template") continue;
            if (child["name"] is { } own && child.Children is [var item]) templates[(markup.File, own)] = item;
            else faults.Add(child.Fault("a template has a name and holds one element"));
        }
    }

    /// <summary>Builds a screen on its sheet, which may be another screen.</summary>
    private SceneObject? Open(string name, SceneObject root, Binder binder)
    {
        if (screens.TryGetValue(name, out var ready)) return ready;
        if (!files.TryGetValue(name, out var markup) || markup.Kind != "Screen") return null;
        if (markup["name"] != name) faults.Add(markup.Fault($"name: a screen is named like its file, \"{name}\""));
        var sheet = markup["in"] ?? "screens";
        var parent = files.ContainsKey("Root") ? Names.Find(root, sheet) ?? (sheet == name ? null : Open(sheet, root, binder)) : root;
        if (parent is null) faults.Add(markup.Fault($"in: there is no sheet or screen \"{sheet}\""));
        return screens[name] = Build(markup, parent ?? root, binder)!;
    }

    private SceneObject? Build(Markup markup, SceneObject parent, Binder binder)
    {
        switch (markup.Kind)
        {
            case "Do" or "Template":
                return null;
            case "Use" or "Repeat":
                BuildTemplates(markup, parent, binder);
                return null;
        }
        var plan = ObjectPlan.Of(markup, faults);
        // What goes into a shown scene is hidden until all its fields are set.
        var item = new SceneObject(stage, plan.Name, parent) { Active = plan.Active && !parent.ActiveInScene, Markup = markup, OpensScope = markup.Kind == "Screen" };
        if (markup.Kind == "Screen")
        {
            item.Active = false;
            item.Size = new(View.DesignWidth, View.DesignHeight);
        }
        else
        {
            plan.Place(item);
        }
        Furnish(item, markup, plan, binder);
        // Its elements are placed by the design's size; from here on they follow the view's.
        if (markup.Kind == "Screen") BoxPlace.Fill.Apply(item);
        return item;
    }

    private void Furnish(SceneObject item, Markup markup, ObjectPlan plan, Binder binder)
    {
        foreach (var part in plan.Parts)
        {
            var behaviour = part.Build(item);
            if (part.NeedsBinding) binder.Add(behaviour, part);
        }
        if (markup.Kind == "Text" && item.Parent?.Get<Control>() is { } control) DressLabel(item.Get<Text>()!, control, markup);
        if (plan.Label is { } label) Build(label, item, binder);
        foreach (var child in markup.Children) Build(child, item, binder);
    }

    /// <summary>What a control says looks as its style wants, unless the text has a look of its own.</summary>
    private static void DressLabel(Text text, Control control, Markup markup)
    {
        if (markup["style"] is null && control.Style != "") text.Style = control.Style;
        if (markup["align"] is null) text.Align = Align.Center;
        text.BlocksPointer = false;
    }

    private void BuildTemplates(Markup user, SceneObject parent, Binder binder)
    {
        foreach (var (markup, suffix) in user.Uses ??= Expand(user))
            if (Build(markup, parent, binder) is { } item) item.Name += suffix;
    }

    private (Markup Markup, string Suffix)[] Expand(Markup user)
    {
        if (!TryFindTemplate(user.File, user["template"] ?? "", out var template))
        {
            faults.Add(user.Fault($"template: there is no template \"{user["template"]}\""));
            return [];
        }
        var times = 1;
        var repeats = user.Kind == "Repeat";
        if (repeats && !int.TryParse(user["times"], out times))
        {
            faults.Add(user.Fault("times: wants a whole number"));
            return [];
        }
        var given = user.Attributes.Where(a => a.Name != "template" && !(repeats && a.Name == "times")).ToList();
        var values = given.Where(a => template.Parameters.Contains(a.Name)).ToDictionary(a => a.Name, a => a.Value);
        given.RemoveAll(a => values.ContainsKey(a.Name));
        var uses = new (Markup, string)[times];
        for (var i = 0; i < times; i++)
        {
            if (repeats) values["i"] = i.ToString(System.Globalization.CultureInfo.InvariantCulture);
            uses[i] = (template.Fill(values, user.Children).With(given), repeats && template["name"]?.Contains("{i}", StringComparison.Ordinal) != true ? values["i"] : "");
        }
        foreach (var parameter in times > 0 ? uses[0].Item1.Parameters : []) faults.Add(user.Fault($"{parameter}: the template wants a value for it"));
        return uses;
    }

    private bool TryFindTemplate(string file, string name, [NotNullWhen(true)] out Markup? template)
    {
        if (templates.TryGetValue((file, name), out template)) return true;
        if (files.TryGetValue(name, out template)) return template.Kind != "Screen";
        if (name.Length == 0 || Resources.Bytes($"Templates/{name}.xml") is not { } content) return false;
        template = Markup.Read($"{name}.xml", content, faults);
        if (template is not null) Keep(name, template);
        return template is not null;
    }
}
