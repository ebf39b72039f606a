/*
 * Paints a contact sheet of sprites into a PNG file. Write loads the art through Read, prints the
 * problems found in the sprites and the theme, and keeps the sprites whose names match. Arrange
 * then places them in rows before anything is drawn, because the size of the picture follows from
 * the places. Places are in logical units, and the canvas's scale turns them into pixels.
 */
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Bench;

/// <summary>Draws all sprites with their names into one picture. They are read straight from their XML files, so changes show without a build.</summary>
static class SpriteSheet
{
    private const float Width = 1240, Gap = 14, Label = 14;

    /// <param name="args">
    /// First, parts of names, separated by commas: only sprites whose names contain one of them are drawn. Second, the scale, in pixels for each logical
    /// unit.
    /// </param>
    public static int Write(string[] args)
    {
        var (root, sprites) = (Root(), Read(args.Length > 1 ? float.Parse(args[1]) : 2));
        foreach (var problem in sprites.Problems.Concat(new Theme(sprites).Problems)) Console.WriteLine(problem);

        var filter = args.Length > 0 ? args[0].Split(',') : [""];
        var shown = sprites.Names.Where(n => filter.Any(f => n.Contains(f, StringComparison.OrdinalIgnoreCase))).Select(sprites.Get).ToList();
        var places = Arrange(shown);
        // Max throws on an empty list, so at least one sprite must match. Label leaves room under
        // the lowest row for the names, which are drawn 11 units below the sprites.
        var (width, height) = (places.Max(p => p.Place.Right) + Gap * 2, places.Max(p => p.Place.Bottom) + Label + Gap);
        using var surface = SKSurface.Create(new SKImageInfo((int)(width * sprites.Scale), (int)(height * sprites.Scale)));
        var canvas = surface.Canvas;
        canvas.Clear(SKColor.Parse("#87B069"));
        canvas.Scale(sprites.Scale);
        using var font = new SKFont(Fonts.Of(FontRole.Regular), 9);
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.Black };
        foreach (var (sprite, place) in places)
        {
            sprite.Draw(canvas, place, SKColors.White);
            canvas.DrawText(sprite.Name, place.MidX, place.Bottom + 11, SKTextAlign.Center, font, paint);
        }

        var path = Path.Combine(root, "screenshots", "sprites.png");
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        using var image = surface.Snapshot();
        using var data = image.Encode(SKEncodedImageFormat.Png, 90);
        File.WriteAllBytes(path, data.ToArray());
        Console.WriteLine($"{shown.Count} sprites in {path}");
        return 0;
    }

    /// <summary>
    /// GetFiles promises no order, so the paths are sorted by ordinal to load the same way on each
    /// machine.
    /// </summary>
    public static SpriteLibrary Read(float scale) =>
        new(Directory.GetFiles(Path.Combine(Root(), "src/Client/Resources/Art"), "*.xml").Order(StringComparer.Ordinal).Select(path => (Path.GetFileName(path), File.ReadAllText(path)))) { Scale = scale };

    private static List<(Sprite Sprite, SKRect Place)> Arrange(List<Sprite> sprites)
    {
        var places = new List<(Sprite Sprite, SKRect Place)>();
        float x = Gap, y = Gap, row = 0;
        foreach (var sprite in sprites)
        {
            // Only a sprite wider than the 1212 units between the margins shrinks: a width of 2424
            // gives 0.5.
            var size = MathF.Min(1, (Width - 2 * Gap) / sprite.Width);
            var (w, h) = (sprite.Width * size, sprite.Height * size);
            // A narrow sprite still gets 62 units, to leave room for its name. One that is 20 wide
            // starts 21 units into its cell.
            var cell = MathF.Max(w, 62);
            // The next row starts below the tallest sprite of this one and its name.
            if (x + cell > Width - Gap) (x, y, row) = (Gap, y + row + Label + Gap, 0);
            places.Add((sprite, SKRect.Create(x + (cell - w) / 2, y, w, h)));
            (x, row) = (x + cell + Gap, MathF.Max(row, h));
        }
        return places;
    }

    /// <summary>
    /// Climbs from the program's folder to the first one that holds the solution file, and throws
    /// if it passes the top of the drive.
    /// </summary>
    public static string Root()
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(folder.FullName, "Quorvel.slnx"))) folder = folder.Parent ?? throw new DirectoryNotFoundException("not inside the project");
        return folder.FullName;
    }
}
