using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace Quorvel.Engine;

/// <summary>
/// Templates are elements made of other elements. A template is either a file of its own, whose outermost element isn't a screen, or a "Template"
/// in the file that uses it. To use a template, write an element with its name, such as "Popup". The attributes of that element replace the names
/// in braces in the template. Attributes that don't occur there in braces are passed to the template's outermost element.
/// </summary>
public sealed partial class Screens
{
    private readonly Dictionary<(string File, string Name), Markup> templates = [];

    /// <summary>How deeply templates may be nested. Without a limit, building a template that uses itself would never end.</summary>
    private const int DeepestUse = 20;

    private int depth;

    /// <summary>Makes the plans for an element and everything in it, unless they have been made already.</summary>
    private void Plan(Markup markup, int uses = 0)
    {
        if (markup.Kind is "Do" or "Template" || markup.Plan is not null || markup.Uses is not null || uses > DeepestUse) return;
        if (FindUses(markup) is { } items)
        {
            foreach (var item in items) Plan(item, uses + 1);
            return;
        }
        if (ObjectPlan.Of(markup, faults).Label is { } label) Plan(label, uses);
        foreach (var child in markup.Children) Plan(child, uses);
    }

    /// <summary>Returns the elements that replace a "Repeat" or an element that uses a template. Returns null for any other element.</summary>
    private Markup[]? FindUses(Markup markup)
    {
        if (markup.Uses is not null || markup.Plan is not null) return markup.Uses;
        if (markup.Repeats) return markup.Uses = Repeat(markup);
        return Kinds.Find(markup.Kind) is null && TryFindTemplate(markup.File, markup.Kind, out var template) ? markup.Uses = [Use(template, markup)] : null;
    }

    private SceneObject? BuildUse(Markup item, Markup user, SceneObject parent, Binder binder)
    {
        if (depth >= DeepestUse)
        {
            faults.Add(user.Fault($"the template {user.Kind} uses itself"));
            return null;
        }
        depth++;
        var built = Build(item, parent, binder);
        depth--;
        return built;
    }

    private void Keep(string name, Markup markup)
    {
        files[name] = markup;
        if (markup.Kind == "Screen")
            foreach (var parameter in markup.Parameters) faults.Add(markup.Fault($"nothing gives {{{parameter.Name}}} a value"));
        else CheckName(name, markup);
        foreach (var child in markup.Children)
        {
            if (child.Kind != "Template") continue;
            if (child["name"] is not { } own || child.Children is not [var item])
            {
                faults.Add(child.Fault("a template must have a name and hold exactly one element"));
                continue;
            }
            CheckName(own, child);
            templates[(markup.File, own)] = item;
        }
    }

    private void CheckName(string name, Markup markup)
    {
        if (name != "Root" && Kinds.Find(name) is not null) faults.Add(markup.Fault($"\"{name}\" is already the name of a control or a behaviour"));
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

    /// <summary>A copy of the template, filled with the values of the element that uses it.</summary>
    private Markup Use(Markup template, Markup user)
    {
        var values = new Dictionary<string, Markup.Attribute>();
        var more = new List<Markup.Attribute>();
        foreach (var attribute in user.Attributes)
            if (template.Parameters.Any(p => p.Name == attribute.Name)) values[attribute.Name] = attribute;
            else if (!(user.Repeats && attribute.Name is "template" or "times")) more.Add(attribute);
        foreach (var (name, otherwise) in template.Parameters)
        {
            if (values.ContainsKey(name) || (user.Repeats && name == Markup.Counter)) continue;
            if (otherwise is null) faults.Add(user.Fault($"{name}: the template wants a value for it"));
            else values[name] = new Markup.Attribute(name, otherwise, "", 0);
        }
        return template.Fill(values, user.Children).With(more, user);
    }

    /// <summary>
    /// Repeats a template as often as the "Repeat" element says in "times". If the element names no template, its children are repeated instead.
    /// If the name of a repeated element doesn't contain the number of the repetition, that number is added at its end.
    /// </summary>
    private Markup[] Repeat(Markup user)
    {
        if (!int.TryParse(user["times"], out var times)) faults.Add(user.FaultAt("times", "wants a whole number"));
        var items = user.Children;
        if (user["template"] is { } wanted)
        {
            if (!TryFindTemplate(user.File, wanted, out var template))
            {
                faults.Add(user.FaultAt("template", $"there is no template \"{wanted}\"{Guess.Of(wanted, TemplateNames(user.File))}"));
                return [];
            }
            items = [Use(template, user)];
        }
        var all = new List<Markup>(times * items.Length);
        for (var i = 0; i < times; i++)
        {
            var number = new Markup.Attribute(Markup.Counter, i.ToString(CultureInfo.InvariantCulture), "", 0);
            var values = new Dictionary<string, Markup.Attribute> { [Markup.Counter] = number };
            foreach (var item in items)
            {
                var named = item["name"] is { } name && !name.Contains($"{{{Markup.Counter}}}", StringComparison.Ordinal);
                var filled = item.Fill(values, null);
                all.Add(named ? filled.With([number with { Name = "name", Value = item["name"] + number.Value }], item.User) : filled);
            }
        }
        return [.. all];
    }

    private IEnumerable<string> TemplateNames(string file) =>
        templates.Keys.Where(key => key.File == file).Select(key => key.Name).Concat(files.Where(f => f.Value.Kind != "Screen").Select(f => f.Key));
}
