using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Finds texts that can't be read because they overlap or are covered, and empty lists without a text that says so.</summary>
public sealed partial class ScreenCheck
{
    /// <summary>Each text is checked at this many points for graphics that cover it.</summary>
    private const int Places = 12;

    /// <summary>The texts in the order in which they are drawn, with their places on the screen.</summary>
    private readonly List<(Text Text, SKRect Box)> texts = [];
    private readonly List<(ScrollView List, SKRect Box)> emptyLists = [];

    /// <summary>The places of the spinners, which show that the player has to wait.</summary>
    private readonly List<SKRect> busy = [];

    /// <summary>Pictures that are moving. They are hidden while contrast is measured, because no text is meant to be read on them.</summary>
    private readonly List<Image> passing = [];

    private void CheckReadable(SceneObject screen)
    {
        passing.Clear();
        texts.Clear();
        emptyLists.Clear();
        busy.Clear();
        Read(screen, new SKRect(0, 0, stage.View.Width, stage.View.Height));
        foreach (var (list, box) in emptyLists)
            if (!texts.Exists(t => t.Box.IntersectsWith(box)) && !busy.Exists(place => place.IntersectsWith(box)))
                Add(list.Object, "rect", "the list is empty, and nothing says so");
    }

    private void Read(SceneObject item, SKRect window)
    {
        if (!item.ActiveInScene) return;
        foreach (var behaviour in item.Behaviours)
        {
            if (behaviour is not Graphic { Enabled: true, Alpha: > 0 } graphic) continue;
            if (graphic is Image { FillMode: FillMode.Radial }) busy.Add(OnScreen(item, new SKRect(0, 0, item.Width, item.Height)));
            if (graphic is Image image && item.Get<Animator>() is { State: not "" }) passing.Add(image);
            if (graphic is Text text) Write(text, window);
            else if (graphic is Panel or Image) Cover(graphic, SKRect.Intersect(window, OnScreen(item, new SKRect(0, 0, item.Width, item.Height))));
        }
        if (item.Behaviours.Any(static b => b is IFrame)) window = SKRect.Intersect(window, OnScreen(item, new SKRect(0, 0, item.Width, item.Height)));
        if (item.Get<ScrollView>() is { Content: { } content } list && !Shows(content)) emptyLists.Add((list, window));
        foreach (var child in item.Children) Read(child, window);
    }

    private void Write(Text text, SKRect window)
    {
        if (string.IsNullOrWhiteSpace(text.Instead ?? text.Value)) return;
        var box = SKRect.Intersect(window, OnScreen(text.Object, text.Written));
        if (box.Width <= Slack || box.Height <= Slack) return;
        foreach (var (below, place) in texts)
            if (SKRect.Intersect(place, box) is { Width: > 2 * Slack, Height: > 2 * Slack })
                Add(below.Object, "rect", $"\"{below.Value}\" ({Language}) can't be read: \"{text.Value}\" is written over it");
        texts.Add((text, box));
    }

    /// <summary>
    /// Finds texts that a graphic covers. A text that is covered completely isn't in use at the moment, so covering it is a fault only if the
    /// text and the graphic are children of the same object.
    /// </summary>
    private void Cover(Graphic cover, SKRect box)
    {
        for (var i = texts.Count - 1; i >= 0; i--)
        {
            var (text, place) = texts[i];
            if (!place.IntersectsWith(box)) continue;
            var hidden = 0;
            for (var at = 0; at < Places; at++)
                if (Hides(cover, new Vector2(place.Left + (at + 0.5f) / Places * place.Width, place.MidY))) hidden++;
            if (hidden == 0) continue;
            if (hidden < Places || cover.Object.Parent == text.Object.Parent)
                Add(text.Object, "rect", $"\"{text.Value}\" ({Language}) can't be read: it is covered by {cover.Object.Path}");
            texts.RemoveAt(i);
        }
    }

    private static bool Hides(Graphic cover, Vector2 place)
    {
        var (point, size) = (cover.Object.FromScreen(place), cover.Object.Size);
        if (point.X < 0 || point.Y < 0 || point.X >= size.X || point.Y >= size.Y) return false;
        if (cover is Image image) return image.Alpha > 0.5f && image.Fill > point.X / size.X && image.Sprite?.Shows(point.X / size.X, point.Y / size.Y) == true;
        return cover.Alpha > 0.5f && cover is Panel panel && panel.Stage.Theme.Style(panel.Style).Normal?.Shows(0.5f, 0.5f) == true;
    }

    private static bool Shows(SceneObject item) =>
        item.ActiveInScene && (item.Behaviours.Any(static b => b is Text { Value: not "" } or Image or Panel or Control) || item.Children.Any(Shows));

    /// <summary>Converts a part of an object's box, measured from its upper left corner, to its place on the screen, where y points up.</summary>
    private static SKRect OnScreen(SceneObject item, SKRect part)
    {
        if (item.Width == 0 || item.Height == 0) return SKRect.Empty;
        var (from, to) = (item.ScreenPoint(part.Left / item.Width, 1 - part.Bottom / item.Height), item.ScreenPoint(part.Right / item.Width, 1 - part.Top / item.Height));
        return new SKRect(Math.Min(from.X, to.X), Math.Min(from.Y, to.Y), Math.Max(from.X, to.X), Math.Max(from.Y, to.Y));
    }
}
