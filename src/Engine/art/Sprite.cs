using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// A drawing with a name. When it is first drawn at a new size, a picture is made from its recipe and kept. Drawing it again is then a single
/// call without allocation. Any thread may prepare a sprite, but only one at a time may draw it.
/// </summary>
public sealed class Sprite
{
    /// <summary>
    /// Smooth scaling without mipmaps, which would have to be made again for each frame. They are hardly ever needed, because pictures are
    /// drawn at nearly their own size.
    /// </summary>
    private static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear);

    /// <summary>Pixels that are more opaque than this belong to the drawing. Fainter ones are its shadow.</summary>
    private const byte Solid = 128;

    private readonly SpriteLibrary library;
    private readonly Lock painting = new(), listing = new();
    private Picture[] pictures = [];
    private volatile bool making;
    private SKRect? drawn;
    private Roads? roads;

    internal Recipe Recipe { get; }

    internal Sprite(SpriteLibrary library, Recipe recipe)
    {
        this.library = library;
        Recipe = recipe;
        var node = recipe.Node;
        var size = node.Numbers("size", 48, 48);
        (Width, Height) = (size[0], size[1]);
        Bleed = node.Number("bleed", 0);
        if (node.Has("slice"))
        {
            var s = node.Exactly(4, "slice");
            NineSlice = new(s[0], s[1], s[2], s[3]);
        }
    }

    public string Name => Recipe.Name;

    /// <summary>Logical units.</summary>
    public float Width { get; }
    public float Height { get; }

    /// <summary>How far the drawing, including a soft shadow, extends beyond the sprite's width and height, in logical units.</summary>
    public float Bleed { get; }

    /// <summary>The part that holds the whole drawing except its shadows, in logical units. If nothing is drawn, the whole sprite.</summary>
    public SKRect Drawn => drawn ??= FindDrawn();

    /// <summary>The roads in a picture of the land. Nothing should be placed on them.</summary>
    public Roads Roads => roads ??= new(library.Book, Recipe.Node);

    /// <summary>The borders that keep their size when the sprite is stretched, in logical units. Null if the whole sprite is stretched.</summary>
    public SKRect? NineSlice { get; }

    /// <summary>The area that the sprite covers when it is drawn into the rectangle, its shadow included.</summary>
    public SKRect Reach(SKRect target)
    {
        var stretched = NineSlice is null ? Math.Max(1, Math.Max(target.Width / Width, target.Height / Height)) : 1;
        target.Inflate(Bleed * stretched, Bleed * stretched);
        return target;
    }

    /// <summary>Draws the sprite into the rectangle. A white tint leaves its colors as they are.</summary>
    public void Draw(SKCanvas canvas, SKRect target, SKColor tint)
    {
        if (target.Width <= 0 || target.Height <= 0 || tint.Alpha == 0) return;
        library.FreeRetired();
        var matrix = canvas.TotalMatrix;
        var device = MathF.Max(MathF.Sqrt(matrix.ScaleX * matrix.ScaleX + matrix.SkewY * matrix.SkewY),
            MathF.Sqrt(matrix.ScaleY * matrix.ScaleY + matrix.SkewX * matrix.SkewX));
        // Objects that grow begin at size 0. No picture is kept for that size, so a new one would be made each time.
        if (device == 0) return;
        var sliced = NineSlice is not null && (target.Width != Width || target.Height != Height);
        if (PictureAt(sliced ? device : device * MathF.Max(target.Width / Width, target.Height / Height)) is not { } picture) return;
        if (!sliced) DrawWhole(canvas, matrix, target, picture, tint);
        else if (tint == SKColors.White && picture.Fill is { } fill)
        {
            target.Inflate(Bleed, Bleed);
            canvas.DrawRect(target, fill);
        }
        else DrawSliced(canvas, matrix, target, NineSlice!.Value, picture, library.PaintFor(tint));
        // If nothing else refers to the library, it could be garbage-collected during the drawing, together with its pictures.
        GC.KeepAlive(library);
    }

    /// <summary>Whether the drawing itself covers a point, and not only its shadow. 0, 0 is the upper left corner, and 1, 1 the lower right.</summary>
    public bool Shows(float x, float y)
    {
        var picture = Volatile.Read(ref pictures) is [var first, ..] ? first : Make(library.Scale);
        using var pixels = picture.Image.PeekPixels();
        var (column, row) = ((int)((x * Width + Bleed) * picture.Scale), (int)((y * Height + Bleed) * picture.Scale));
        return column >= 0 && row >= 0 && column < pixels.Width && row < pixels.Height && pixels.GetPixelColor(column, row).Alpha > Solid;
    }

    private SKRect FindDrawn()
    {
        // A small picture is accurate enough, and quickly made.
        const float Scale = 0.5f;
        using var picture = library.Render(this, Scale);
        using var pixels = picture.PeekPixels();
        var found = SKRectI.Empty;
        for (var y = 0; y < pixels.Height; y++)
            for (var x = 0; x < pixels.Width; x++)
                if (pixels.GetPixelColor(x, y).Alpha > Solid) found = found.IsEmpty ? SKRectI.Create(x, y, 1, 1) : SKRectI.Union(found, SKRectI.Create(x, y, 1, 1));
        return found.IsEmpty ? SKRect.Create(Width, Height)
            : SKRect.Create(found.Left / Scale - Bleed, found.Top / Scale - Bleed, found.Width / Scale, found.Height / Scale);
    }

    private void DrawWhole(SKCanvas canvas, in SKMatrix matrix, SKRect target, Picture picture, SKColor tint)
    {
        target.Inflate(Bleed * (target.Width / Width), Bleed * (target.Height / Height));
        if (matrix.SkewX == 0 && matrix.SkewY == 0) target = OnPixels(target, matrix, picture);
        var image = picture.Image;
        // A graphics card tints at no cost. Without one, a tinted copy of the picture is drawn.
        if (tint.WithAlpha(255) != SKColors.White && canvas.Context is null)
            (image, tint) = (picture.In(tint), SKColors.White.WithAlpha(tint.Alpha));
        canvas.DrawImage(image, target, Smooth, library.PaintFor(tint));
    }

    /// <summary>Aligns the picture with the pixels of the screen if it is drawn at its own size, so that edges stay crisp.</summary>
    private static SKRect OnPixels(SKRect target, in SKMatrix matrix, Picture picture)
    {
        if (MathF.Abs(target.Width * matrix.ScaleX - picture.Image.Width) >= 1 || MathF.Abs(target.Height * matrix.ScaleY - picture.Image.Height) >= 1)
            return target;
        var x = (MathF.Round(target.Left * matrix.ScaleX + matrix.TransX) - matrix.TransX) / matrix.ScaleX;
        var y = (MathF.Round(target.Top * matrix.ScaleY + matrix.TransY) - matrix.TransY) / matrix.ScaleY;
        return SKRect.Create(x, y, picture.Image.Width / matrix.ScaleX, picture.Image.Height / matrix.ScaleY);
    }

    private void DrawSliced(SKCanvas canvas, in SKMatrix matrix, SKRect target, SKRect slice, Picture picture, SKPaint paint)
    {
        // If the target is too small for the sprite's borders, the whole sprite shrinks.
        var shrink = MathF.Min(1, MathF.Min(target.Width / (slice.Left + slice.Right), target.Height / (slice.Top + slice.Bottom)));
        var scale = picture.Scale;
        target.Inflate(Bleed * shrink, Bleed * shrink);
        // The stretched part is measured in the picture's pixels, so the drawing below has to undo the picture's scale.
        var center = new SKRectI((int)MathF.Round((Bleed + slice.Left) * scale), (int)MathF.Round((Bleed + slice.Top) * scale),
            (int)MathF.Round((Bleed + Width - slice.Right) * scale), (int)MathF.Round((Bleed + Height - slice.Bottom) * scale));
        if (matrix is { SkewX: 0, SkewY: 0, ScaleX: > 0 } && matrix.ScaleX == matrix.ScaleY)
        {
            // The sprite is drawn on whole pixels, so that its edges stay sharp.
            var box = matrix.MapRect(target);
            canvas.SetMatrix(SKMatrix.CreateTranslation(MathF.Round(box.Left), MathF.Round(box.Top)));
            library.DrawStretched(canvas, picture.Image, center, matrix.ScaleX * shrink / scale, new((int)MathF.Round(box.Width), (int)MathF.Round(box.Height)), paint);
            canvas.SetMatrix(matrix);
            return;
        }
        canvas.Save();
        canvas.Scale(shrink / scale);
        scale /= shrink;
        canvas.DrawImageNinePatch(picture.Image, center,
            new(target.Left * scale, target.Top * scale, target.Right * scale, target.Bottom * scale), SKFilterMode.Linear, paint);
        canvas.Restore();
    }

    /// <summary>Makes the picture for a width in logical units before it is first drawn. For worker threads.</summary>
    public void Prepare(float width) => Make(library.Scale * (NineSlice is null ? width / Width : 1));

    /// <summary>
    /// The picture for a scale. While it is still being made, a picture of a different size takes its place. Null while another thread is making
    /// the sprite's first picture, and while the library only notes which pictures are missing.
    /// </summary>
    private Picture? PictureAt(float wanted)
    {
        Picture? other = null;
        foreach (var picture in Volatile.Read(ref pictures))
        {
            if (picture.Age == library.Age && picture.Serves(wanted))
            {
                picture.LastUse = library.NextUse();
                return library.TakesDown ? null : picture;
            }
            other = picture;
        }
        if (library.TakesDown)
        {
            if (other is null || other.Age == library.Age) library.TakeDown(this, wanted);
            return null;
        }
        if (library.Improved is null || (other is null && !making)) return Make(wanted);
        // A picture of a different size is shown until the right one is ready, so that zooming never halts.
        library.Await(this);
        if (!making) MakeLater(wanted).ContinueWith(_ => library.Improved?.Invoke());
        return other;
    }

    /// <summary>True while another thread makes pictures of the sprite.</summary>
    internal bool Making => making;

    /// <summary>
    /// Makes the sprite's pictures on another thread. Until they are ready, the sprite is drawn from a picture of a different size, or not at all.
    /// </summary>
    internal Task MakeLater(params float[] scales)
    {
        making = true;
        return Task.Run(() =>
        {
            try { foreach (var scale in scales) Make(scale); }
            finally { making = false; }
        });
    }

    internal Picture Make(float wanted)
    {
        lock (painting)
        {
            foreach (var picture in pictures)
                if (picture.Age == library.Age && picture.Serves(wanted)) return picture;
            var largest = SpriteLibrary.LargestPicture / (MathF.Max(Width, Height) + 2 * Bleed);
            var (age, scale) = (library.Age, MathF.Min(library.Bucket(wanted), largest));
            var made = new Picture(library.Render(this, scale), scale, age) { LastUse = library.NextUse() };
            Picture[] outdated;
            lock (listing)
            {
                outdated = Array.FindAll(pictures, p => p.Age != age);
                Volatile.Write(ref pictures, [.. pictures.Except(outdated), made]);
            }
            library.Replace(this, outdated, made);
            return made;
        }
    }

    internal void Forget(Picture picture)
    {
        lock (listing) Volatile.Write(ref pictures, Array.FindAll(pictures, p => p != picture));
    }

    /// <summary>The picture of the sprite at one scale.</summary>
    internal sealed class Picture(SKImage image, float scale, int age) : IDisposable
    {
        private readonly SKPaint? fill = FillOf(image);
        private readonly long bytes = 4L * image.Width * image.Height;
        private readonly bool isLargest = Math.Max(image.Width, image.Height) == SpriteLibrary.LargestPicture;
        private TintedPicture? tinted;

        public SKImage Image => image;
        public float Scale => scale;

        /// <summary>The library's <see cref="SpriteLibrary.Age"/> when the picture was made.</summary>
        public int Age => age;
        public long LastUse;

        /// <summary>How much memory the picture takes up. Any thread can ask for this, even when the drawing thread has already freed the picture.</summary>
        public long Bytes => tinted is null ? bytes : 2 * bytes;

        /// <summary>Whether the picture can be drawn at this scale. The largest possible picture is stretched as far as necessary.</summary>
        public bool Serves(float wanted) => wanted > scale * .72f && (wanted <= scale * 1.02f || isLargest);

        /// <summary>
        /// If the picture is small and has a single color, a paint of that color; otherwise null. Filling a box is ten times as fast as stretching a picture.
        /// </summary>
        public SKPaint? Fill => fill;

        /// <summary>The picture in another color, valid until the next color is asked for.</summary>
        public SKImage In(SKColor tint) => (tinted ??= new(image)).In(tint.WithAlpha(255));

        public void Dispose()
        {
            fill?.Dispose();
            tinted?.Dispose();
            image.Dispose();
        }

        private static SKPaint? FillOf(SKImage image)
        {
            if (image.Width * image.Height > 1024) return null;
            using var pixels = image.PeekPixels();
            var all = pixels.GetPixelSpan<uint>();
            return all.ContainsAnyExcept(all[0]) ? null : new SKPaint { Color = pixels.GetPixelColor(0, 0) };
        }
    }
}
