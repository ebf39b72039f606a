using System.Collections.Concurrent;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// All sprites by name, read from recipe files. The picture of a sprite is made when the sprite is first drawn, in the size needed. When the
/// pictures use too much memory, the least recently drawn ones are dropped.
/// </summary>
public sealed class SpriteLibrary
{
    /// <summary>The name of the sprite that is shown in place of a missing one.</summary>
    public const string None = "none";

    private const int TintsKept = 256;
    private const int PixelsInStrip = 100_000;

    /// <summary>No picture is wider or higher than this many pixels.</summary>
    internal const float LargestPicture = 8192;

    /// <summary>How long a frame may wait for new pictures. This leaves enough time for the rest of its work.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMilliseconds(15);

    /// <summary>The memory limit at a scale of 1 or less, in bytes. A city with a popup over it needs half of this.</summary>
    private const long UsualLimit = 20 << 20;

    private readonly ArtBook book;
    private readonly Dictionary<string, Sprite> sprites = new(StringComparer.Ordinal);
    private readonly List<string> unmade = [];
    private readonly HashSet<string> unknown = [];
    private readonly Dictionary<uint, SKPaint> paints = [];
    private readonly List<(Sprite Sprite, Sprite.Picture Picture)> pictures = [];
    private readonly List<Sprite.Picture> retired = [];
    private readonly List<(Graphic By, Sprite Sprite)> awaited = [];
    private readonly StretchedPictures stretched = new();
    private readonly SKPaint plain = new();
    private List<Missing>? missing;
    private IReadOnlyList<string>? problems;
    private float scale = 1;
    private long? limit;
    private long uses;

    /// <summary>How many times pictures had been used before the current drawing, and before the previous one.</summary>
    private long usesBefore = long.MaxValue, usesBeforeLast = long.MaxValue;

    public SpriteLibrary(IEnumerable<(string file, string text)> recipes) : this(new ArtBook(recipes))
    {
    }

    internal SpriteLibrary(ArtBook book)
    {
        this.book = book;
        foreach (var recipe in book.Sprites.Values)
            try { sprites[recipe.Name] = new(this, recipe); }
            catch (ArtFault fault) { unmade.Add(fault.Message); }
    }

    public IEnumerable<string> Names => sprites.Keys;

    public Palette Palette => book.Palette;

    internal ArtBook Book => book;

    /// <summary>
    /// How many bytes all pictures together may use. Pictures that are on the screen are kept even above this limit. The limit grows with the
    /// window unless it is set.
    /// </summary>
    public long MemoryLimit
    {
        get => limit ?? (long)(UsualLimit * Math.Max(1, scale * scale));
        set => limit = value;
    }

    public long MemoryUsed
    {
        get { lock (pictures) return stretched.Bytes + pictures.Sum(p => p.Picture.Bytes); }
    }

    /// <summary>Device pixels for one logical unit. When it changes, all pictures are made again.</summary>
    public float Scale
    {
        get => scale;
        set
        {
            if (scale == value) return;
            if (!(value > 0)) throw new ArgumentOutOfRangeException(nameof(value), value, "the scale of a window must be above 0");
            scale = value;
            if (Improved is not null)
            {
                Age++;
                return;
            }
            lock (pictures)
            {
                foreach (var (sprite, picture) in pictures) Retire(sprite, picture);
                pictures.Clear();
            }
        }
    }

    /// <summary>
    /// Called on a worker thread when better pictures are ready, so that the window can call <see cref="ShowImproved"/> on its own thread. While
    /// this is set, the old pictures are still shown after a change of scale, so that resizing a window stays smooth. Otherwise they are
    /// dropped at once.
    /// </summary>
    public Action? Improved { get; set; }

    /// <summary>
    /// Goes up when the scale changes while <see cref="Improved"/> is set. A picture with a lower number was made for an earlier scale, and is shown
    /// until a new one replaces it.
    /// </summary>
    internal int Age { get; private set; }

    public Sprite? Find(string name) => name is null ? null : sprites.GetValueOrDefault(name);

    /// <summary>The sprite of that name. For a missing one, "none" is returned, and the missing name is logged once.</summary>
    public Sprite Get(string name)
    {
        if (Find(name) is { } found) return found;
        lock (unknown)
            if (unknown.Add(name ?? "")) Log.Error($"no sprite \"{name}\"");
        return Find(None) ?? throw new InvalidOperationException("the recipes contain no sprite \"none\"");
    }

    /// <summary>Makes the pictures of sprites on worker threads, for the widths at which they will be shown, so that their first drawing costs nothing.</summary>
    public Task Prepare(IEnumerable<(string Name, float Width)> shown) =>
        Task.Run(() => Parallel.ForEach(shown.Distinct().ToArray(), item => Find(item.Name)?.Prepare(item.Width)));

    /// <summary>
    /// Makes the pictures that are still missing for a drawing. They are made in parallel, since making them one after another would delay the
    /// frame. If <see cref="Improved"/> is set, pictures that take too long appear a few frames later.
    /// </summary>
    /// <param name="draw">Does the same drawing on a canvas that shows nothing.</param>
    internal void PrepareFor(Action draw)
    {
        var wanted = MissingFor(draw);
        // The frame always waits for a picture that fills the whole width, such as the land below a city. Without it, the city would be drawn on black.
        if (Improved is null || wanted.Exists(static item => item.Sprite.Width >= View.DesignWidth))
        {
            Make(wanted);
            return;
        }
        var made = wanted.GroupBy(static item => item.Sprite, static item => item.Scale).Select(static item => item.Key.MakeLater([.. item])).ToArray();
        if (!Task.WaitAll(made, Patience)) Task.WhenAll(made).ContinueWith(_ => Improved?.Invoke());
    }

    /// <summary>The graphic that is being drawn. If a picture for it is missing now, it is redrawn as soon as that picture is ready.</summary>
    internal Graphic? DrawnBy { get; set; }

    /// <summary>
    /// Increases whenever a drawing lacked a picture, or had it only in a different size. Code that keeps a copy of
    /// the drawing then has to redraw it.
    /// </summary>
    public int Lacked { get; private set; }

    internal void Await(Sprite sprite)
    {
        Lacked++;
        if (DrawnBy is { } by && !awaited.Contains((by, sprite))) awaited.Add((by, sprite));
    }

    /// <summary>Redraws every graphic for which a picture was missing and is ready now.</summary>
    public void ShowImproved() => awaited.RemoveAll(static late =>
    {
        if (late.Sprite.Making) return false;
        late.By.Redraw();
        return true;
    });

    /// <summary>Makes the pictures for a later drawing while the game goes on.</summary>
    internal Task PrepareAheadOf(Action draw)
    {
        var wanted = MissingFor(draw);
        return Task.Run(() => Make(wanted));
    }

    private List<Missing> MissingFor(Action draw)
    {
        missing = [];
        draw();
        var wanted = missing;
        missing = null;
        return [.. wanted];
    }

    private static void Make(List<Missing> wanted)
    {
        if (wanted.Count == 1) wanted[0].Sprite.Make(wanted[0].Scale);
        else if (wanted.Count > 1) Parallel.ForEach(Partitioner.Create(wanted, EnumerablePartitionerOptions.NoBuffering), static item => item.Sprite.Make(item.Scale));
    }

    private sealed record Missing(Sprite Sprite, float Scale);

    /// <summary>True during a drawing that shows nothing and only finds out which pictures are missing.</summary>
    internal bool TakesDown => missing is not null;

    internal void TakeDown(Sprite sprite, float at) => missing!.Add(new(sprite, at));

    /// <summary>What is wrong with the recipes, with file and line. The first call draws every sprite.</summary>
    public IReadOnlyList<string> Problems => problems ??= FindProblems();

    private List<string> FindProblems()
    {
        List<string> found = [.. book.Problems, .. unmade];
        using var nowhere = SKSurface.Create(new SKImageInfo(1, 1));
        foreach (var sprite in sprites.Values) Paint(sprite, nowhere.Canvas, found);
        return found.Distinct().ToList();
    }

    private void Paint(Sprite sprite, SKCanvas canvas, List<string> faults) => new ArtPainter(canvas, book, sprite.Name, faults).Paint(sprite.Recipe.Node);

    /// <summary>Draws a sprite at a scale. Large ones are cut into strips that are drawn in parallel.</summary>
    internal SKImage Render(Sprite sprite, float at)
    {
        var info = new SKImageInfo(Pixels(sprite.Width + 2 * sprite.Bleed, at), Pixels(sprite.Height + 2 * sprite.Bleed, at));
        using var bitmap = new SKBitmap(info, SKBitmapAllocFlags.ZeroPixels);
        var strips = Math.Clamp(info.Width * info.Height / PixelsInStrip, 1, Environment.ProcessorCount * 2);
        if (strips == 1) RenderRows(0, info.Height);
        else Parallel.For(0, strips, i => RenderRows(info.Height * i / strips, info.Height * (i + 1) / strips));
        bitmap.SetImmutable();
        return SKImage.FromBitmap(bitmap);

        void RenderRows(int from, int to)
        {
            using var surface = SKSurface.Create(info.WithSize(info.Width, to - from), bitmap.GetPixels() + from * bitmap.RowBytes, bitmap.RowBytes);
            var canvas = surface.Canvas;
            canvas.Translate(0, -from);
            canvas.Scale(at);
            canvas.Translate(sprite.Bleed, sprite.Bleed);
            List<string> faults = [];
            Paint(sprite, canvas, faults);
            if (from > 0) return;
            foreach (var fault in faults) Log.Error(fault);
        }
    }

    private static int Pixels(float length, float at) => (int)Math.Clamp(MathF.Ceiling(length * at - .01f), 1, LargestPicture);

    /// <summary>
    /// The scale at which a picture is made, so that one picture serves several sizes: the window's own scale if that is close enough,
    /// otherwise one of a series in which each scale is about 1.4 times the one before.
    /// </summary>
    internal float Bucket(float wanted)
    {
        var ratio = wanted / scale;
        return ratio is > .72f and <= 1.02f ? scale : scale * MathF.Pow(2, MathF.Ceiling(2 * MathF.Log2(ratio / 1.02f)) / 2);
    }

    internal long NextUse() => ++uses;

    /// <summary>Call this before each drawing. The pictures of this drawing and of the previous one stay in memory.</summary>
    public void BeginDrawing() => (usesBeforeLast, usesBefore) = (usesBefore, uses);

    internal void Replace(Sprite sprite, Sprite.Picture[] old, Sprite.Picture made)
    {
        lock (pictures)
        {
            foreach (var picture in old)
                if (pictures.Remove((sprite, picture))) Retire(sprite, picture);
            pictures.Add((sprite, made));
            var used = stretched.Bytes + pictures.Sum(p => p.Picture.Bytes);
            if (used <= MemoryLimit) return;
            foreach (var oldest in pictures.Where(p => p.Picture != made && (p.Sprite == sprite || !IsNeeded(p.Sprite, p.Picture))).OrderBy(p => p.Picture.LastUse).ToArray())
            {
                pictures.Remove(oldest);
                Retire(oldest.Sprite, oldest.Picture);
                used -= oldest.Picture.Bytes;
                if (used <= MemoryLimit) return;
            }
        }
    }

    /// <summary>
    /// True for a picture that was used in this drawing or the previous one, and for one that may be shown until a better one is ready.
    /// </summary>
    private bool IsNeeded(Sprite sprite, Sprite.Picture picture) => sprite.Making || picture.LastUse > usesBeforeLast;

    /// <summary>Removes a picture. It is freed only at the next drawing, because the drawing thread may still be using it.</summary>
    private void Retire(Sprite sprite, Sprite.Picture picture)
    {
        sprite.Forget(picture);
        lock (retired) retired.Add(picture);
    }

    /// <summary>Frees removed pictures. Call this on the drawing thread before it chooses a picture.</summary>
    internal void FreeRetired()
    {
        if (retired.Count == 0) return;
        lock (retired)
        {
            foreach (var picture in retired)
            {
                stretched.Forget(picture.Image);
                picture.Dispose();
            }
            retired.Clear();
        }
    }

    /// <summary>
    /// Draws a sliced sprite. A third of the memory limit is for panels and buttons that are kept in the sizes at which they are shown.
    /// </summary>
    internal void DrawStretched(SKCanvas canvas, SKImage from, SKRectI center, float at, SKSizeI size, SKPaint paint) =>
        stretched.Draw(canvas, from, center, at, size, paint, MemoryLimit / 3);

    internal SKPaint PaintFor(SKColor tint)
    {
        if (tint == SKColors.White) return plain;
        // Each channel is rounded to 32 steps. Nobody sees the difference, and a shimmering color doesn't need a new filter in each frame.
        var key = (uint)tint & 0xF8F8F8F8;
        if (paints.TryGetValue(key, out var paint)) return paint;
        if (paints.Count >= TintsKept)
        {
            foreach (var old in paints.Values) old.Dispose();
            paints.Clear();
        }
        var color = new SKColor(key | key >> 5 & 0x07070707);
        // A change of opacity needs no filter, which would be slow without a graphics card.
        if (color.WithAlpha(255) == SKColors.White) return paints[key] = new() { Color = color };
        using var filter = SKColorFilter.CreateBlendMode(color, SKBlendMode.Modulate);
        return paints[key] = new() { ColorFilter = filter };
    }
}
