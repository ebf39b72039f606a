using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Where the roads run in a picture of the land. The game avoids roads when it looks for a place for a building.</summary>
public sealed class Roads
{
    private const float Step = 10;

    private readonly List<(Vector2 Place, float Half)> steps = [];

    internal Roads(ArtBook book, ArtNode land) => Follow(book, land);

    /// <summary>Whether a road runs through the area.</summary>
    /// <param name="area">In logical units from the picture's upper left corner.</param>
    public bool Cross(SKRect area)
    {
        foreach (var (place, half) in steps)
            if (place.X + half > area.Left && place.X - half < area.Right && place.Y + half > area.Top && place.Y - half < area.Bottom) return true;
        return false;
    }

    private void Follow(ArtBook book, ArtNode node)
    {
        if (node.Kind == "Road")
        {
            using var course = SKPath.ParseSvgPathData(node.Text("d", ""));
            if (course is not null) Follow(course, node.Number("width", 24) / 2);
        }
        else if (book.Definitions.TryGetValue(node.Kind, out var definition)) node = new(definition.Xml, definition.File, node.Parameters);
        foreach (var child in node.Children) Follow(book, child);
    }

    private void Follow(SKPath course, float half)
    {
        using var measure = new SKPathMeasure(course);
        do
            for (var at = 0f; at < measure.Length; at += Step)
                if (measure.GetPosition(at, out var place)) steps.Add((new(place.X, place.Y), half));
        while (measure.NextContour());
    }
}
