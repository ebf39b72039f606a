namespace Quorvel.Engine;

/// <summary>The behaviors that the elements of screen files have. An element that isn't listed here has the behavior of the same name.</summary>
internal static class Kinds
{
    private static readonly Dictionary<string, Type[]> Known = new()
    {
        ["Object"] = [],
        ["Screen"] = [],
        ["Panel"] = [typeof(Panel)],
        ["Image"] = [typeof(Image)],
        ["Text"] = [typeof(Text)],
        ["Button"] = [typeof(Button)],
        ["Toggle"] = [typeof(Toggle)],
        ["Slider"] = [typeof(Slider)],
        ["ScrollBar"] = [typeof(ScrollBar)],
        ["Input"] = [typeof(InputField)],
        ["Scroll"] = [typeof(ScrollView)],
        ["Row"] = [typeof(HorizontalLayout)],
        ["Column"] = [typeof(VerticalLayout)],
        ["Grid"] = [typeof(GridLayout)],
    };

    public static IEnumerable<string> Names => Known.Keys;

    public static BehaviourClass[]? Find(string kind) =>
        Known.TryGetValue(kind, out var types) ? Array.ConvertAll(types, BehaviourClass.Of)
        : BehaviourClass.Find(kind) is { } behaviour ? [behaviour]
        : null;
}
