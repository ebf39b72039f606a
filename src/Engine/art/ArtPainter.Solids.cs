/*
 * Builds solids from polygons in space and paints them in the order they are added, without
 * sorting by depth. PaintSolid calls the method for the node's kind, which usually hands its
 * polygons to Add; Side then drops those that turn away, draws the others and returns them for
 * "sides". The method's result, a point and a size, becomes origin and deck while the children are
 * painted. The shadow pass runs the same code, but Side then draws only black shapes on the
 * ground, and "sides" stays empty.
 */
using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Solids. A solid's children stand on top of it. Those with an attribute "on" are painted on its sides instead.</summary>
sealed partial class ArtPainter
{
    /// <summary>
    /// The largest square in a circle has sides of radius * Root2, which gives the deck on a prism:
    /// an end of 10 makes it 14.1 wide.
    /// </summary>
    private const float Root2 = 1.41421356f;

    private bool PaintSolid(ArtNode node)
    {
        if (!Solids.Contains(node.Kind)) return false;
        if (!inSpace) throw node.Fault("must be inside a <Space>");
        var at = node.Numbers("at", 0, 0, 0);
        var foot = origin + new Vector3(at[0], at[1], at[2]);
        // The parent gets this state back after the children. "sides" is replaced by a new list,
        // not emptied, because the old one still belongs to the parent.
        var before = (origin, deck, sides, below);
        sides = [];
        // While the kind's method runs, origin and deck are still the parent's: Size takes its
        // default from deck, and Beam measures its end from origin.
        var top = node.Kind switch
        {
            "Box" => Box(node, foot),
            "Prism" => Prism(node, foot),
            "Round" => Round(node, foot),
            "Dome" => Dome(node, foot),
            "Hip" => Hip(node, foot),
            "Gable" => Gable(node, foot),
            "Shed" => Shed(node, foot),
            "Crenels" => Crenels(node, foot),
            "Beam" => Beam(node, foot),
            _ => Plate(node, foot),
        };
        (origin, deck) = top;
        PaintChildren(node);
        (origin, deck, sides, below) = before;
        return true;
    }

    /// <summary>
    /// A name that is added here also needs a case in PaintSolid, or it is built as a Plate.
    /// </summary>
    private static readonly HashSet<string> Solids = ["Box", "Prism", "Round", "Dome", "Hip", "Gable", "Shed", "Crenels", "Beam", "Plate"];

    /// <summary>
    /// The default is the parent's top, widened by "over" on both sides: 40 by 30 with over 2 gives
    /// 44 by 34. Roofs leave a deck of 0 by 0, so without "over" a child there must set its size.
    /// </summary>
    private Vector2 Size(ArtNode node)
    {
        var over = node.Number("over", 0);
        var size = node.Numbers("size", deck.X + over * 2, deck.Y + over * 2);
        return size[0] > 0 && size[1] > 0 ? new(size[0], size[1]) : throw node.Fault("needs \"size\": width and depth, both above 0");
    }

    /// <summary>
    /// Side uses "middle", a point behind the side, to tell outward from inward, so corners may run
    /// either way round. The first, second and last corner set the plane and must not lie on one
    /// line.
    /// </summary>
    private void Add(Look look, Vector3 middle, params ReadOnlySpan<Vector3> corners)
    {
        if (Side(look, middle, corners) is { } side) sides.Add(side);
    }

    private (Vector3, Vector2) Box(ArtNode node, Vector3 foot)
    {
        var size = Size(node);
        var h = node.Number("h");
        var look = LookOf(node, "stone");
        var top = node.Has("top") || node.Has("topof")
            ? new Look(node.Color(book.Palette, "top", node.Text("color", "stone")), Material(node, "topof", "plain"), look.Grain)
            : look with { Material = "plain" };
        below = look;
        Block(look, top, foot, size, h);
        // Has to follow Block, which fills "sides". The shade is 3 deep on a box 10 high, and at
        // most 5.
        if (node.Xml.Elements().Any(e => e.Name.LocalName is "Hip" or "Gable" or "Shed")) ShadeBelowRoof(MathF.Min(5, h * .3f));
        return (foot + new Vector3(0, 0, h), size);
    }

    private void ShadeBelowRoof(float deep)
    {
        using var shader = SKShader.CreateLinearGradient(default, new(0, deep), [new(20, 16, 40, 130), new(20, 16, 40, 0)], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { IsAntialias = true, Shader = shader };
        foreach (var side in sides.Where(s => s.Normal.Z < .5f))
        {
            canvas.Save();
            canvas.Concat(side.ToScreen);
            canvas.DrawRect(0, 0, side.Width, deep, paint);
            canvas.Restore();
        }
    }

    /// <summary>
    /// Only three sides are added, because the bottom and the sides toward -x and -y can't be seen
    /// in this view.
    /// </summary>
    private void Block(Look look, Look top, Vector3 foot, Vector2 size, float h)
    {
        var (x, y) = (size.X / 2, size.Y / 2);
        var middle = foot + new Vector3(0, 0, h / 2);
        Vector3 P(float px, float py, float pz) => foot + new Vector3(px, py, pz);
        Add(top, middle, P(-x, -y, h), P(x, -y, h), P(x, y, h), P(-x, y, h));
        Add(look, middle, P(-x, y, h), P(x, y, h), P(x, y, 0), P(-x, y, 0));
        Add(look, middle, P(x, y, h), P(x, -y, h), P(x, -y, 0), P(x, y, 0));
    }

    /// <summary>A column, frustum or pyramid whose base is a regular polygon.</summary>
    private (Vector3, Vector2) Prism(ArtNode node, Vector3 foot)
    {
        var r = node.Number("r", deck.X / 2) + node.Number("over", 0);
        var end = node.Number("end", r);
        var h = node.Number("h");
        var count = (int)node.Number("sides", 8);
        // The default turn is half a step, so a prism with four sides has its corners at 45
        // degrees and its sides parallel to the axes.
        var turn = node.Number("turn", count == 4 ? 45 : 180f / count) * MathF.PI / 180;
        var look = LookOf(node, "stone");
        Vector3 P(int i, float radius, float z)
        {
            var (s, c) = MathF.SinCos(turn + i * MathF.Tau / count);
            return foot + new Vector3(c * radius, s * radius, z);
        }
        var middle = foot + new Vector3(0, 0, h * .3f);
        // A pyramid needs triangles: with an end of 0 the two upper corners would coincide, and
        // Side could not get a normal from them. Sides at the back are added too, and Side drops
        // them.
        for (var i = 0; i < count; i++)
            if (end > .01f) Add(look, middle, P(i, end, h), P(i + 1, end, h), P(i + 1, r, 0), P(i, r, 0));
            else Add(look, middle, P(i, 0, h), P(i + 1, r, 0), P(i, r, 0));
        if (end > .01f) Add(look with { Material = "plain" }, middle, [.. Enumerable.Range(0, count).Select(i => P(i, end, h))]);
        return (foot + new Vector3(0, 0, h), new(end * Root2));
    }

    /// <summary>A roof that rises from all four sides. On a square base, it is a pyramid. On a longer one, it has a ridge.</summary>
    private (Vector3, Vector2) Hip(ArtNode node, Vector3 foot)
    {
        var size = Size(node);
        var h = node.Number("h");
        var (x, y) = (size.X / 2, size.Y / 2);
        // Half the ridge's length. A base of 40 by 20 gives 20 / 2 = 10, which makes all four
        // slopes equally steep; a square gives 0.
        var ridge = node.Number("ridge", MathF.Abs(x - y) * 2) / 2;
        var (rx, ry) = x >= y ? (ridge, 0f) : (0f, ridge);
        var look = LookOf(node, "roof", "tile");
        var middle = foot + new Vector3(0, 0, h * .2f);
        Vector3 P(float px, float py, float pz) => foot + new Vector3(px, py, pz);
        Vector3 a = P(-rx, -ry, h), b = P(rx, ry, h);
        Eaves(look, foot, size);
        // The back slopes, which show when the roof is low, come first so that the front ones
        // cover them. Only slopes along the ridge get both a and b; on a pyramid these are the
        // same point, which would leave no normal.
        Add(look, middle, rx > 0 ? [a, b, P(x, -y, 0), P(-x, -y, 0)] : [a, P(x, -y, 0), P(-x, -y, 0)]);
        Add(look, middle, ry > 0 ? [a, b, P(-x, y, 0), P(-x, -y, 0)] : [a, P(-x, y, 0), P(-x, -y, 0)]);
        Add(look, middle, rx > 0 ? [a, b, P(x, y, 0), P(-x, y, 0)] : [b, P(x, y, 0), P(-x, y, 0)]);
        Add(look, middle, ry > 0 ? [a, b, P(x, y, 0), P(x, -y, 0)] : [b, P(x, y, 0), P(x, -y, 0)]);
        Ridge(look, P(x, y, 0), b);
        Ridge(look, a, b);
        if (ry > 0) Ridge(look, P(x, -y, 0), a);
        if (rx > 0) Ridge(look, P(-x, y, 0), a);
        return (foot + new Vector3(0, 0, h), default);
    }

    /// <summary>A roof of two slopes with a gable at each end. "along" is the axis along which its ridge runs, "x" or "y".</summary>
    private (Vector3, Vector2) Gable(ArtNode node, Vector3 foot)
    {
        var size = Size(node);
        var h = node.Number("h");
        var along = node.Text("along", "x");
        if (along is not ("x" or "y")) throw node.Fault($"along: \"{along}\" is neither x nor y");
        var look = LookOf(node, "roof", "tile");
        var wallLook = WallOf(node);
        var (x, y) = (size.X / 2, size.Y / 2);
        Eaves(look, foot, size);
        // Swaps the axes for a ridge along y, so the code below can treat every ridge as running
        // along x. The half sizes must be swapped too: 40 by 20 becomes x = 10, y = 20.
        Vector3 P(float px, float py, float pz) => foot + (along == "x" ? new Vector3(px, py, pz) : new Vector3(py, px, pz));
        if (along == "y") (x, y) = (y, x);
        var middle = foot + new Vector3(0, 0, h * .2f);
        // The roof reaches beyond the gables by this much.
        var inset = node.Number("over", 0);
        // Comes before the wall, which is set back by inset and leaves a dark rim of this showing
        // under the roof.
        if (inset > 0) Underside(P(x, 0, h), P(x, y, 0), P(x, -y, 0));
        // The wall is narrower by inset on each side, so it must peak lower to keep the roof's
        // slope: h 8, y 10 and inset 2 give 6.4 over a half width of 8.
        Add(wallLook, middle, P(x - inset, 0, h - h * inset / y), P(x - inset, y - inset, 0), P(x - inset, -y + inset, 0));
        Add(wallLook, middle, P(-x + inset, 0, h - h * inset / y), P(-x + inset, y - inset, 0), P(-x + inset, -y + inset, 0));
        Add(look, middle, P(-x, 0, h), P(x, 0, h), P(x, -y, 0), P(-x, -y, 0));
        Add(look, middle, P(-x, 0, h), P(x, 0, h), P(x, y, 0), P(-x, y, 0));
        Ridge(look, P(x, y, 0), P(x, 0, h), P(x, -y, 0));
        Ridge(look, P(-x, 0, h), P(x, 0, h));
        return (foot + new Vector3(0, 0, h), default);
    }

    /// <summary>A roof of one slope, as on a lean-to or a factory. "high" says whether it rises toward the back left or the back right.</summary>
    private (Vector3, Vector2) Shed(ArtNode node, Vector3 foot)
    {
        var size = Size(node);
        var h = node.Number("h");
        var (x, y) = (size.X / 2, size.Y / 2);
        var look = LookOf(node, "roof", "tile");
        var wallLook = WallOf(node);
        Vector3 P(float px, float py, float pz) => foot + new Vector3(px, py, pz);
        // This point lies inside the solid for both values of "high", so one middle serves both.
        var middle = foot + new Vector3(-x * .3f, 0, h * .2f);
        var high = node.Text("high", "left");
        if (high == "left")
        {
            Add(look, middle, P(-x, -y, h), P(-x, y, h), P(x, y, 0), P(x, -y, 0));
            Add(wallLook, middle, P(-x, y, h), P(x, y, 0), P(-x, y, 0));
        }
        else if (high == "right")
        {
            Add(look, middle, P(-x, -y, h), P(x, -y, h), P(x, y, 0), P(-x, y, 0));
            Add(wallLook, middle, P(x, -y, h), P(x, y, 0), P(x, -y, 0));
        }
        else throw node.Fault($"high: \"{high}\" is neither left nor right");
        return (foot + new Vector3(0, 0, h), default);
    }

    /// <summary>The thickness of a roof, which shows as a dark band along its lower edge.</summary>
    private void Eaves(Look look, Vector3 foot, Vector2 size)
    {
        if (Casting) return;
        var (x, y) = (size.X / 2, size.Y / 2);
        // The band is 1.6 high and follows the two front edges, from the left corner past the
        // front one to the right, then back along the roof's base.
        using var path = Polygon([foot + new Vector3(-x, y, -1.6f), foot + new Vector3(x, y, -1.6f), foot + new Vector3(x, -y, -1.6f), foot + new Vector3(x, -y, 0), foot + new Vector3(x, y, 0), foot + new Vector3(-x, y, 0)], onGround: false);
        using var paint = new SKPaint { IsAntialias = true, Color = Lit(look.Color, .38f).WithAlpha(200) };
        canvas.DrawPath(path, paint);
    }

    /// <summary>
    /// Drawn directly and not through Add, so it keeps a fixed color and never becomes a side to
    /// paint on.
    /// </summary>
    private void Underside(params ReadOnlySpan<Vector3> corners)
    {
        if (Casting) return;
        using var path = Polygon(corners, onGround: false);
        using var paint = new SKPaint { IsAntialias = true, Color = new(52, 38, 34) };
        canvas.DrawPath(path, paint);
    }

    /// <summary>The tiles along a roof's edges, which catch the light.</summary>
    private void Ridge(Look look, params ReadOnlySpan<Vector3> points)
    {
        if (Casting) return;
        using var path = new SKPathBuilder();
        path.MoveTo(Screen(points[0]));
        foreach (var point in points[1..]) path.LineTo(Screen(point));
        using var line = path.Detach();
        using var paint = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = 1.5f, StrokeJoin = SKStrokeJoin.Round, StrokeCap = SKStrokeCap.Round, Color = Lit(look.Color, .62f) };
        canvas.DrawPath(line, paint);
        // The same line again, narrower and brighter, leaves .3 of the dark one visible on each
        // side.
        paint.StrokeWidth = .9f;
        paint.Color = Lit(look.Color, 1.22f);
        canvas.DrawPath(line, paint);
    }

    /// <summary>Battlements around the top of a solid.</summary>
    private (Vector3, Vector2) Crenels(ArtNode node, Vector3 foot)
    {
        var size = Size(node);
        var h = node.Number("h", 4);
        var thick = node.Number("thick", 2.4f);
        var count = (int)node.Number("count", MathF.Max(2, MathF.Round(size.X / 9)));
        var look = LookOf(node, "stone");
        var (x, y) = (size.X / 2 - thick / 2, size.Y / 2 - thick / 2);
        // Merlons and gaps are equally wide, and a full row starts and ends with a merlon: with a
        // count of 4, a width of 40 splits into 7 parts of 5.7.
        var one = new Vector2(size.X / (count * 2 - 1), size.Y / (count * 2 - 1));
        void Merlon(float px, float py, float w, float d) => Block(look, look with { Material = "plain" }, foot + new Vector3(px, py, 0), new(w, d), h);
        for (var i = 0; i < count; i++) Merlon(-size.X / 2 + one.X * (2 * i + .5f), -y, one.X, thick);
        // Starts at 1 because the row before already has that corner.
        for (var i = 1; i < count; i++) Merlon(-x, -size.Y / 2 + one.Y * (2 * i + .5f), thick, one.Y);
        if (node.Text("part") != "back")
        {
            for (var i = 1; i < count; i++) Merlon(x, -size.Y / 2 + one.Y * (2 * i + .5f), thick, one.Y);
            for (var i = 0; i < count - 1; i++) Merlon(-size.X / 2 + one.X * (2 * i + .5f), y, one.X, thick);
        }
        // Returns the foot and not the height h, so children stand between the battlements.
        return (foot, size);
    }

    /// <summary>A straight bar from "at" to "to", such as a mast, a leg or a cable.</summary>
    private (Vector3, Vector2) Beam(ArtNode node, Vector3 foot)
    {
        var to = node.Exactly(3, "to");
        // Measured from origin, as "at" is, and not from foot, so moving one end leaves the other
        // in place.
        var end = origin + new Vector3(to[0], to[1], to[2]);
        var width = node.Number("width", 1.2f);
        var color = node.Color(book.Palette, "color", "iron");
        using var paint = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = width, StrokeCap = SKStrokeCap.Round, Color = Casting ? SKColors.Black : Lit(color, .8f) };
        var (a, b) = Casting ? (Screen(Ground(foot)), Screen(Ground(end))) : (Screen(foot), Screen(end));
        canvas.DrawLine(a, b, paint);
        // A highlight shifted toward the sun: on a bar 2 wide it is .7 wide, .4 to the right and
        // .2 up. Bars of .8 or less have none.
        if (!Casting && width > .8f)
        {
            paint.StrokeWidth = width * .35f;
            paint.Color = Lit(color, 1.25f);
            canvas.DrawLine(a.X + width * .2f, a.Y - width * .1f, b.X + width * .2f, b.Y - width * .1f, paint);
        }
        return (end, default);
    }

    /// <summary>Any flat polygon: "p" lists its corners, three numbers each.</summary>
    private (Vector3, Vector2) Plate(ArtNode node, Vector3 foot)
    {
        var p = node.Numbers("p");
        if (p.Length < 9 || p.Length % 3 != 0) throw node.Fault("p: needs three numbers for each corner, and at least three corners");
        var corners = Enumerable.Range(0, p.Length / 3).Select(i => foot + new Vector3(p[3 * i], p[3 * i + 1], p[3 * i + 2])).ToArray();
        // A point far behind the plate as the viewer sees it. Side turns the normal away from it,
        // so a flat plate shows whichever way its corners run, and drops out only when seen
        // edge-on.
        var behind = corners.Aggregate(Vector3.Zero, (a, b) => a + b) / corners.Length - new Vector3(1, 1, 1) * 50;
        Add(LookOf(node, "cloth", "plain"), behind, corners);
        return (foot, default);
    }
}
