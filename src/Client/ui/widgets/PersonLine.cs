using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// What is known of somebody, one after another. A name that is too long for the line ends with dots, so that what follows stays.
/// What is hidden takes no room; what the screen gave no name is hidden.
/// </summary>
public sealed class PersonLine : LayoutGroup
{
    private const float Spacing = 8;

    protected override void Arrange(List<SceneObject> children)
    {
        foreach (var child in children)
            if (child.Name == "(none)") child.Active = false;
        children.RemoveAll(child => !child.Active);
        var free = Object.Width + Spacing;
        foreach (var child in children) free -= WidthOf(child) + Spacing;
        var x = 0f;
        foreach (var child in children)
        {
            var width = WidthOf(child);
            if (free < 0 && child.Get<Text>() is { Dots: true }) width = Math.Max(0, width + free);
            child.PlaceBox(x, (Object.Height - child.Height) / 2, width, child.Height, Anchor.TopLeft);
            x += width + Spacing;
        }
    }

    private static float WidthOf(SceneObject child) => child.Get<Text>() is { } text ? MathF.Ceiling(text.PreferredWidth) : child.Width;
}
