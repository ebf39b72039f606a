using System.Globalization;
using System.Numerics;

namespace Quorvel.Engine;

/// <summary>
/// The place of an element in its parent: "x y width height", measured from the parent's upper left corner. Each of them is a number of
/// design units, a share of the parent, or both ("100%-44"). What is given as a share changes along with the parent's size.
/// </summary>
internal sealed class BoxPlace
{
    private static readonly Dictionary<string, Anchor> Anchors = new()
    {
        ["center"] = Anchor.Center, ["fill"] = Anchor.Fill,
        ["top"] = Anchor.Top, ["bottom"] = Anchor.Bottom, ["left"] = Anchor.Left, ["right"] = Anchor.Right,
        ["topLeft"] = Anchor.TopLeft, ["topRight"] = Anchor.TopRight, ["bottomLeft"] = Anchor.BottomLeft, ["bottomRight"] = Anchor.BottomRight,
    };

    /// <summary>The whole parent, for elements that set no place.</summary>
    public static readonly BoxPlace Fill = Parse("0 0 100% 100%", null);

    private readonly Length x, y, width, height;
    private readonly Anchor anchor;

    private BoxPlace(Length x, Length y, Length width, Length height, Anchor given)
    {
        (this.x, this.y, this.width, this.height) = (x, y, width, height);
        var (left, right) = Span(x, width, given.Min.X, given.Max.X);
        var (top, bottom) = Span(y, height, 1 - given.Max.Y, 1 - given.Min.Y);
        anchor = new Anchor(new Vector2(left, 1 - bottom), new Vector2(right, 1 - top));
    }

    public static BoxPlace Parse(string rect, string? anchor)
    {
        var given = Anchor.Center;
        if (anchor is not null && !Anchors.TryGetValue(anchor, out given))
            throw new FormatException($"\"{anchor}\" isn't one of the anchors {string.Join(", ", Anchors.Keys)}");
        var words = PlainValues.Words(rect);
        if (words.Length != 4) throw new FormatException($"\"{rect}\" is not x, y, width and height");
        return new BoxPlace(Length.Parse(words[0]), Length.Parse(words[1]), Length.Parse(words[2]), Length.Parse(words[3]), given);
    }

    public void Apply(SceneObject item)
    {
        var parent = item.Parent!.Size;
        item.PlaceBox(x.Of(parent.X), y.Of(parent.Y), width.Of(parent.X), height.Of(parent.Y), anchor);
    }

    private static (float From, float To) Span(Length at, Length length, float from, float to) =>
        at.Share == 0 && length.Share == 0 ? (from, to) : (at.Share, at.Share + length.Share);

    private readonly record struct Length(float Share, float Units)
    {
        public float Of(float whole) => Share * whole + Units;

        public static Length Parse(string text)
        {
            var percent = text.IndexOf('%');
            var units = text.AsSpan(percent + 1);
            float share = 0, number = 0;
            return (percent < 0 || float.TryParse(text.AsSpan(0, percent), NumberStyles.Float, CultureInfo.InvariantCulture, out share))
                && ((percent >= 0 && units.IsEmpty) || float.TryParse(units, NumberStyles.Float, CultureInfo.InvariantCulture, out number))
                ? new Length(share / 100, number)
                : throw new FormatException($"\"{text}\" is not a length such as 24, 50% or 100%-24");
        }
    }
}
