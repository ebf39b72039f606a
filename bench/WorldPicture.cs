using Quorvel.Client;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Bench;

/// <summary>
/// The map of the world with the game's great cities, but without its towns. The player holds all French and Spanish cities; the others have their nations'
/// colors. The map also shows the player's home and one of his armies.
/// </summary>
sealed class WorldPicture
{
    /// <summary>9 o'clock UTC on a summer morning, when it is night over the Pacific.</summary>
    private static readonly long Morning = new DateTimeOffset(2026, 6, 21, 9, 0, 0, TimeSpan.Zero).ToUnixTimeMilliseconds();

    /// <param name="times">How many places the map shows for each city: the city itself, and others near it that have no name.</param>
    public WorldPicture(int pixelWidth, int pixelHeight, float degrees, int times = 1)
    {
        GC.KeepAlive(typeof(GameScene));
        System.Runtime.CompilerServices.RuntimeHelpers.RunModuleConstructor(typeof(GameScene).Module.ModuleHandle);
        Stage.View.Resize(pixelWidth, pixelHeight);
        var sheet = new SceneObject(Stage, "sheet");
        sheet.Add<Layer>();
        var item = new SceneObject(Stage, "world", sheet);
        item.PlaceBox(0, 0, Stage.View.Width, Stage.View.Height, Anchor.Fill);
        Map = item.Add<WorldMap>();
        (Map.Degrees, Map.Time) = (degrees, Morning);
        Map.Show([
            new(48.85f, 2.35f, HolderColors.Own, "Paris", "mapHome"), new(47.4f, 10.6f, HolderColors.Own, null, "mapArmy"),
            .. File.ReadLines(Path.Combine(SpriteSheet.Root(), "src/Client/Resources/World/cities.tsv")).Skip(1).Select(line => line.Split('\t'))
                .OrderByDescending(cells => int.Parse(cells[5])).Where(cells => cells[2] != "Paris").SelectMany(cells => Places(cells, times)),
        ]);
    }

    public Stage Stage { get; } = new();

    public WorldMap Map { get; }

    private static IEnumerable<MapPlace> Places(string[] cells, int times)
    {
        var (latitude, longitude, size) = (int.Parse(cells[3]) / 100f, int.Parse(cells[4]) / 100f, 1 + 0.25f * MathF.Log10(int.Parse(cells[5]) / 100f + 1));
        var color = cells[1] is "FR" or "ES" ? HolderColors.Own : HolderColors.Of(cells[1]);
        yield return new MapPlace(latitude, longitude, color, cells[2], Size: size);
        for (var more = 1; more < times; more++) yield return new MapPlace(latitude + more % 3 - 1, longitude + more % 4 - 1.5f, color);
    }

    /// <summary>Writes pictures of the whole world and of three of its parts into the folder "screenshots". Their size can be given, such as 1280x854.</summary>
    public static int Write(string[] args)
    {
        var sides = args.FirstOrDefault("1280x854").Split('x').Select(int.Parse).ToArray();
        foreach (var (name, degrees, latitude, longitude) in new[] { ("whole", 360f, 28f, 8f), ("europe", 48, 48, 10), ("japan", 30, 37, 137), ("pacific", 150, 0, -175) })
        {
            var world = new WorldPicture(sides[0], sides[1], degrees);
            world.Map.LookAt(latitude, longitude);
            world.Stage.Advance(Clock.FrameLength);
            using var surface = SKSurface.Create(new SKImageInfo(sides[0], sides[1]));
            world.Stage.Draw(surface.Canvas);
            var file = Path.Combine(SpriteSheet.Root(), "screenshots", $"world-{name}.png");
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            using var picture = surface.Snapshot();
            using var data = picture.Encode(SKEncodedImageFormat.Png, 100);
            File.WriteAllBytes(file, data.ToArray());
            Console.WriteLine(file);
        }
        return 0;
    }
}
