using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// A row with a player's flag, name, level and the like. If the row is too long, names in it are cut short and end with dots. The rightmost name
/// is cut first. Hidden parts take up no space. A part to which the screen gives no name is called "(none)", and is hidden.
/// </summary>
public sealed class PersonLine : LayoutGroup
{
    private const float Spacing = 8, ShortestName = 30;

    protected override void Arrange(List<SceneObject> children)
    {
        foreach (var child in children)
            if (child.Name == "(none)") child.Active = false;
        children.RemoveAll(child => !child.Active);
        var length = -Spacing;
        foreach (var child in children) length += WidthOf(child) + Spacing;
        var missing = length - Object.Width;
        var x = Math.Min(length, Object.Width);
        for (var at = children.Count - 1; at >= 0; at--)
        {
            var (child, width) = (children[at], WidthOf(children[at]));
            if (missing > 0 && child.Get<Text>() is { Dots: true })
            {
                var shorter = Math.Max(Math.Min(width, ShortestName), width - missing);
                missing -= width - shorter;
                width = shorter;
            }
            x -= width;
            child.PlaceBox(x, (Object.Height - child.Height) / 2, width, child.Height, Anchor.TopLeft);
            x -= Spacing;
        }
    }

    private static float WidthOf(SceneObject child) => child.Get<Text>() is { } text ? MathF.Ceiling(text.PreferredWidth) : child.Width;
}
