using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>
/// A map of the world as it is now: land and sea, day and night, and the places passed to <see cref="Show"/>. It has no controls and changes only
/// when there is something new to show. Other threads paint pictures of everything except the signs. Until new pictures are ready, the old ones stay.
/// </summary>
public sealed class WorldMap : Graphic, ISizeListener
{
    private const string NameStyle = "mapName";

    /// <summary>The night moves on in steps of four minutes, in which the earth turns by one degree.</summary>
    private const long NightStep = 240_000;

    /// <summary>
    /// The longest distance that the map glides, in widths of the view. To reach a place that is farther away, the map first jumps closer.
    /// </summary>
    private const float LongestGlide = 5;

    /// <summary>Seconds in which the first picture fades in from plain sea.</summary>
    private const float Dawn = 0.4f;

    private static readonly SKColor Sea = new(0x1B, 0x3F, 0x5E);

    private IReadOnlyList<MapPlace> places = [];
    private MapDrawing shown, next;
    private Vector2 eye = new(0.5f, 0.36f), from, to;
    private Vector2? jump;
    private Vector2 middle = new(0.5f, 0.5f);
    private float glide = 1, glideSeconds, dawned;
    private long night;
    private bool outdated = true;

    public WorldMap() => BlocksPointer = false;

    /// <summary>How many degrees of longitude fit into the map's width: 360 is the whole world.</summary>
    public float Degrees { get; set; } = 360;

    /// <summary>
    /// The point of the map's box at which a place appears after <see cref="LookAt"/> or <see cref="GlideTo"/>: 0, 0 is the upper left corner, and
    /// 1, 1 the lower right one. If something covers one side of the box, set this to the middle of the free part.
    /// </summary>
    public Vector2 Middle
    {
        get => middle;
        set
        {
            if (middle == value) return;
            middle = value;
            outdated = true;
        }
    }

    /// <summary>The server's time in milliseconds. It may be set in each frame.</summary>
    public long Time
    {
        get => night * NightStep;
        set
        {
            if (night == value / NightStep) return;
            night = value / NightStep;
            outdated = true;
        }
    }

    public bool Gliding => glide < 1;

    /// <summary>Shows these places instead of the previous ones. The most important ones must come first, because their names are placed first.</summary>
    public void Show(IEnumerable<MapPlace> shownPlaces)
    {
        MapPlace[] wanted = [.. shownPlaces];
        if (wanted.SequenceEqual(places)) return;
        places = wanted;
        outdated = true;
    }

    /// <summary>Shows a place without gliding there.</summary>
    public void LookAt(float latitude, float longitude)
    {
        jump = Mercator.Place(latitude, longitude);
        glide = 1;
        outdated = true;
    }

    /// <summary>Glides to a place, the shorter way around the world.</summary>
    public void GlideTo(float latitude, float longitude)
    {
        var (goal, start) = (Mercator.Place(latitude, longitude), jump ?? eye);
        goal.X += MathF.Round(start.X - goal.X);
        if (goal == (Gliding ? to : start)) return;
        var views = Vector2.Distance(start, goal) * 360 / Degrees;
        from = views > LongestGlide ? Vector2.Lerp(goal, start, LongestGlide / views) : start;
        (to, glide, glideSeconds) = (goal, 0, Math.Clamp(0.45f + 0.4f * views, 0.5f, 2));
    }

    public void OnSizeChanged() => outdated = true;

    public override void OnDisplayFrame(float seconds)
    {
        if (Object.Width <= 0 || Object.Height <= 0) return;
        // Finishes one drawing before it begins the next. If it started over after each change, fast changes would keep it from ever
        // showing a new picture.
        if ((outdated && next is null) || !Fits(next ?? shown)) Prepare();
        if (next is not null)
        {
            if (!IsReady(next, jump ?? eye)) return;
            shown?.Dispose();
            (shown, next, eye, jump) = (next, null, jump ?? eye, null);
            shown.Keep(ViewOf(shown, eye));
            Redraw();
        }
        if (Gliding) Glide(seconds);
        if (dawned == 1 || shown is null) return;
        dawned = HasTime ? Math.Min(1, dawned + Math.Min(seconds, 0.05f) / Dawn) : 1;
        Redraw();
    }

    public override SKRect Area(Vector2 size) => SKRect.Create(size.X, size.Y);

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        var matrix = canvas.TotalMatrix;
        canvas.Save();
        canvas.ClipRect(SKRect.Create(size.X, size.Y));
        // A box that has grown shows sea until its new pictures are ready.
        if (next is not null || dawned < 1) canvas.DrawColor(Sea);
        if (dawned < 1 && (shown ?? next) is { } first) DrawGrid(canvas, first);
        if (shown is null)
        {
            canvas.Restore();
            return;
        }
        if (dawned < 1)
        {
            using var faint = new SKPaint { Color = SKColors.White.WithAlpha((byte)(255 * dawned)) };
            canvas.SaveLayer(faint);
        }
        var view = ViewOf(shown, eye);
        if (!HasTime && !shown.Ready(view)) shown.Finish();
        // A pixel of the pictures is a pixel of the window, unless the screen that contains the map is growing or shrinking at the moment.
        canvas.Scale(1 / shown.Land.Scale);
        if (MathF.Abs(matrix.ScaleX / shown.Land.Scale - 1) < 0.001f && matrix is { SkewX: 0, SkewY: 0 })
            canvas.SetMatrix(SKMatrix.CreateTranslation(MathF.Round(matrix.TransX), MathF.Round(matrix.TransY)));
        shown.Draw(canvas, view);
        canvas.SetMatrix(matrix);
        for (var at = places.Count - 1; at >= 0; at--)
            if (places[at].Sign is not null) DrawSign(canvas, places[at], view, size);
        if (dawned < 1) canvas.Restore();
        canvas.Restore();
    }

    /// <summary>Draws only the sea with its lines of latitude and longitude, while the first picture isn't ready yet.</summary>
    private void DrawGrid(SKCanvas canvas, MapDrawing drawing)
    {
        var view = ViewOf(drawing, jump ?? eye);
        using var paint = new SKPaint();
        canvas.Save();
        canvas.Scale(1 / drawing.Land.Scale);
        canvas.Translate(-view.Left, -view.Top);
        drawing.Land.DrawGrid(canvas, paint, view);
        canvas.Restore();
    }

    public override void OnEnabled() => See(true);

    public override void OnDisabled() => See(false);

    public override void OnDestroyed()
    {
        shown?.Dispose();
        next?.Dispose();
        shown = next = null;
    }

    private void See(bool seen)
    {
        if (shown is not null) shown.Land.Seen = seen;
        if (next is not null) next.Land.Seen = seen;
        if (seen) return;
        // A player who comes back sees the last picture until the new ones are ready.
        shown?.Shrink(ViewOf(shown, eye));
        next?.Dispose();
        (next, outdated) = (null, true);
    }

    /// <summary>The world's picture is as high as it is wide. In an upright window, it has to be wider than the window to fill it.</summary>
    private float WantedWorld => Math.Max(Object.Width * 360 / Degrees, Object.Height) * Stage.View.Scale;

    private bool Fits(MapDrawing drawing) => drawing is not null && drawing.Land.Scale == Stage.View.Scale && drawing.Land.IsFor(WantedWorld);

    private void Prepare()
    {
        outdated = false;
        var before = next ?? shown;
        var land = Fits(before) ? before.Land : new LandPictures(WantedWorld, Stage.View.Scale);
        var sun = Sun.At(DateTime.UnixEpoch.AddMilliseconds(Math.Max(0, Time)));
        var drawing = new MapDrawing(land, places, sun, Stage.Theme.Style(NameStyle).Text(), before);
        next?.Dispose();
        next = drawing;
    }

    /// <summary>
    /// Whether the map may appear a few frames late, after other threads have made its pictures. In most tests it may not: there, each frame waits
    /// for the pictures.
    /// </summary>
    private bool HasTime => Stage.Sprites.Improved is not null;

    private bool IsReady(MapDrawing drawing, Vector2 at) => !HasTime || drawing.Ready(ViewOf(drawing, at));

    private void Glide(float seconds)
    {
        if (glide == 0 && HasTime)
        {
            // Starts to make the pictures for the whole route, so that they are made while the map moves.
            for (var step = 0; step <= 16; step++) shown.Ready(ViewOf(shown, Vector2.Lerp(from, to, step / 16f)));
        }
        var further = Math.Min(1, glide + Math.Min(seconds, 0.05f) / glideSeconds);
        var place = Vector2.Lerp(from, to, further * further * further * (further * (further * 6 - 15) + 10));
        if (!IsReady(shown, place)) return;
        (eye, glide) = (place, further);
        if (!Gliding)
        {
            eye.X -= MathF.Floor(eye.X);
            shown.Keep(ViewOf(shown, eye));
        }
        Redraw();
    }

    /// <summary>The part of a drawing that the box shows, in the drawing's pixels. It never goes beyond the world's upper and lower edge.</summary>
    private SKRectI ViewOf(MapDrawing drawing, Vector2 at)
    {
        var (world, scale) = (drawing.Land.World, drawing.Land.Scale);
        var (width, height) = ((int)MathF.Ceiling(Object.Width * scale), (int)MathF.Ceiling(Object.Height * scale));
        var left = (int)MathF.Round(at.X * world - Middle.X * width);
        var top = (int)MathF.Round(at.Y * world - Middle.Y * height);
        return SKRectI.Create(left, Math.Clamp(top, 0, Math.Max(0, world - height)), width, height);
    }

    private void DrawSign(SKCanvas canvas, MapPlace place, SKRectI view, Vector2 size)
    {
        var (world, scale) = (shown.Land.World, shown.Land.Scale);
        var middle = Mercator.Place(place.Latitude, place.Longitude) * world;
        var radius = MapNames.Radius(place, world / scale);
        var y = (middle.Y - view.Top) / scale;
        // The world repeats to the left and to the right. This is the first repetition in which the sign isn't beyond the view's left edge.
        var first = MathF.Ceiling((view.Left - radius * scale - middle.X) / world);
        for (var x = (middle.X + first * world - view.Left) / scale; x < size.X + radius; x += world / scale)
            Stage.Sprites.Get(place.Sign).Draw(canvas, new SKRect(x - radius, y - radius, x + radius, y + radius), SKColors.White);
    }
}
