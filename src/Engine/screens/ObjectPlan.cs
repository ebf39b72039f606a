/*
 * Turns one element into a reusable recipe: the behaviours its objects get and the steps that
 * place them. Of makes the plan on first use and keeps it on the markup. Make first collects the
 * parts that the kind, sprite and behaviour call for, and only then offers each attribute to
 * ReadPlace and, if that declines it, to ReadValue, which looks for a part to take it. Do children
 * come last, so their parts never receive the element's own attributes. Bad values throw a
 * FormatException that is collected as a fault, so one mistake doesn't stop the rest.
 */
using System.Numerics;

namespace Quorvel.Engine;

/// <summary>The plan for building objects from one element of a screen file. It is made once, and can then be used any number of times.</summary>
internal sealed class ObjectPlan
{
    /// <summary>
    /// Serves only the suggestions for a misspelled attribute and doesn't decide what is accepted.
    /// A new case in ReadPlace has to be added here too if it is to be suggested.
    /// </summary>
    private static readonly string[] PlaceAttributes = ["name", "active", "behaviour", "in", "rect", "anchor", "size", "position", "angle", "scale", "tip", "mirrors"];

    private readonly List<BehaviourPlan> parts = [];
    /// <summary>
    /// Values are parsed when the plan is made and captured in these steps, so a bad one is
    /// reported once and not for each object.
    /// </summary>
    private readonly List<Action<SceneObject>> places = [];
    private bool placed;

    private ObjectPlan(Markup markup)
    {
        Name = markup["name"] ?? $"({markup.Kind})";
        Active = markup["active"] != "false";
    }

    public string Name { get; }

    public bool Active { get; }

    public List<BehaviourPlan> Parts => parts;

    /// <summary>The label of a control whose element has the attribute "text".</summary>
    public Markup? Label { get; private set; }

    /// <summary>
    /// The item needs its parent before this call, because a GridLayout there decides the default
    /// size. The default comes first and the steps follow in the order of the attributes, so a
    /// later step can override an earlier one.
    /// </summary>
    public void Place(SceneObject item)
    {
        if (!placed && item.Parent?.Get<GridLayout>() is { } grid) item.Size = grid.CellSize;
        else if (!placed) BoxPlace.Fill.Apply(item);
        foreach (var place in places) place(item);
    }

    /// <summary>
    /// Only the call that makes the plan adds to the faults; later calls return the kept plan and
    /// leave their list untouched.
    /// </summary>
    public static ObjectPlan Of(Markup markup, List<ScreenFault> faults) => markup.Plan ??= Make(markup, faults);

    private static ObjectPlan Make(Markup markup, List<ScreenFault> faults)
    {
        var plan = new ObjectPlan(markup);
        if (Kinds.Find(markup.Kind) is { } kinds) plan.parts.AddRange(kinds.Select(k => new BehaviourPlan(k, markup)));
        else faults.Add(markup.Fault($"there is no element {markup.Kind}{Guess.Of(markup.Kind, Kinds.Names.Concat(BehaviourClass.Names))}"));
        // The picture goes to the front because ReadValue prefers the first part for members of
        // Graphic: with the parts Image and a control, the color goes to the Image.
        if (markup["sprite"] is not null && !plan.Has<Image>()) plan.parts.Insert(0, new BehaviourPlan(BehaviourClass.Of(typeof(Image)), markup));

        if (markup["behaviour"] is { Length: > 0 } name) plan.AddBehaviour(name, markup, faults);
        foreach (var attribute in markup.Attributes)
        {
            try
            {
                if (!plan.ReadPlace(attribute, markup)) plan.ReadValue(attribute, markup);
            }
            catch (FormatException exception)
            {
                faults.Add(attribute.Fault(exception.Message));
            }
        }
        foreach (var child in markup.Children)
            if (child.Kind == "Do") plan.AddDo(child, faults);
        return plan;
    }

    private BehaviourPlan? AddBehaviour(string name, Markup markup, List<ScreenFault> faults)
    {
        if (BehaviourClass.Find(name) is not { } found)
        {
            faults.Add(markup.Fault($"there is no behaviour {name}{Guess.Of(name, BehaviourClass.Names)}"));
            return null;
        }
        var part = new BehaviourPlan(found, markup);
        parts.Add(part);
        return part;
    }

    private void AddDo(Markup markup, List<ScreenFault> faults)
    {
        if (AddBehaviour(markup["is"] ?? "", markup, faults) is not { } part) return;
        foreach (var attribute in markup.Attributes)
        {
            try
            {
                // An unknown name is thrown so that the catch below reports it like a bad value,
                // at the attribute and not at the element.
                if (attribute.Name != "is" && !part.Read(attribute))
                    throw new FormatException($"{part.Class.Type.Name} has no such value or event{Guess.Of(attribute.Name, part.Class.Attributes)}");
            }
            catch (FormatException exception)
            {
                faults.Add(attribute.Fault(exception.Message));
            }
        }
    }

    private bool ReadPlace(in Markup.Attribute attribute, Markup markup)
    {
        var value = attribute.Value;
        // Set before the value is parsed, so even a faulty "size" turns off the default place. An
        // element with only a scale or an angle still gets the default.
        placed |= attribute.Name is "rect" or "anchor" or "size" or "position";
        switch (attribute.Name)
        {
            case "name" or "active" or "behaviour" or "in":
                return true;
            case "rect":
                places.Add(BoxPlace.Parse(value, markup["anchor"]).Apply);
                return true;
            case "anchor":
                // A rect reads the anchor itself, so a step is needed only without one; the anchor
                // then applies to a full-size box.
                if (markup["rect"] is null) places.Add(BoxPlace.Parse("0 0 100% 100%", value).Apply);
                return true;
            case "size":
                var size = new Vector2(PlainValues.Numbers(value, 2));
                places.Add(item => item.Size = size);
                return true;
            case "position":
                var position = new Vector3(PlainValues.Numbers(value, 3));
                places.Add(item => item.LocalPosition = position);
                return true;
            case "angle":
                var angle = PlainValues.Numbers(value, 1)[0];
                places.Add(item => item.LocalEuler = new Vector3(0, 0, angle));
                return true;
            case "scale":
                var scale = PlainValues.Numbers(value, 1)[0];
                places.Add(item => item.LocalScale = new Vector3(scale, scale, 1));
                return true;
            case "mirrors":
                places.Add(item => item.Mirrors = value == "true");
                return true;
            default:
                return false;
        }
    }

    private bool Has<T>() => parts.Exists(p => p.Class.Type == typeof(T));

    private void ReadValue(in Markup.Attribute attribute, Markup markup)
    {
        if (attribute.Name == "tip")
        {
            var tip = new BehaviourPlan(BehaviourClass.Of(typeof(Tip)), markup);
            tip.Read(attribute with { Name = nameof(Tip.Key) });
            parts.Add(tip);
            return;
        }
        if ((attribute.Name == "text" && Has<Text>()) || (attribute.Name == "placeholder" && Has<InputField>()))
        {
            var caption = new BehaviourPlan(BehaviourClass.Of(typeof(Caption)), markup);
            caption.Read(attribute with { Name = nameof(Caption.Key) });
            parts.Add(caption);
            return;
        }
        if (attribute.Name == "text" && parts.Exists(p => p.Class.Type.IsSubclassOf(typeof(Control))))
        {
            // No part takes this text. It becomes an element of its own with the same file and
            // line, so that its faults point to the control's attribute.
            Label = new Markup("Text", attribute.File, attribute.Line, [attribute], []);
            return;
        }
        if (attribute.Name == "sprite" && parts.Find(p => p.Class.Type == typeof(Image)) is { } image)
        {
            image.Read(attribute with { Name = nameof(Image.SpriteName) });
            return;
        }
        BehaviourPlan? taker = null;
        foreach (var part in parts)
        {
            if (!part.Knows(attribute.Name)) continue;
            // Attributes that all graphics have, such as the color, are meant for the picture and not for the control.
            if (taker is not null && part.Class.FindMember(attribute.Name)?.Owner == typeof(Graphic)) continue;
            // Make catches this, so the attribute is reported and neither part reads it.
            if (taker is not null) throw new FormatException($"{taker.Class.Type.Name} and {part.Class.Type.Name} both have it: say whose it is in a <Do is=\"...\" />");
            taker = part;
        }
        if (taker is null) throw new FormatException($"no such attribute{Guess.Of(attribute.Name, PlaceAttributes.Concat(parts.SelectMany(p => p.Class.Attributes)))}");
        taker.Read(attribute);
    }
}
