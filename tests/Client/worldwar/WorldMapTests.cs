/*
 * Tests the world map: where it is night, which names it shows, how holders' colors differ, and
 * how it glides, fills its box and gets its pictures. xUnit makes a new object of this class for
 * each test case, so the constructor builds a fresh stage with one screen from XML, and Dispose
 * takes it down. Tests of the map itself set its time, place or box, call Draw to advance the
 * clock and paint one frame, and then read pixels from the bitmap. The tests of sun, names, colors
 * and land pictures call those classes directly.
 */
using Quorvel.Client;
using Quorvel.Engine;
using SkiaSharp;
using Xunit;

namespace Quorvel.Tests;

public sealed class WorldMapTests : IDisposable
{
    private readonly Stage stage = new();
    /// <summary>
    /// As large as the map's rect in the XML, so pixel (480, 320) is the middle of the map.
    /// </summary>
    private readonly SKBitmap picture = new(960, 640);
    private readonly SKCanvas canvas;
    private readonly WorldMap map;

    public WorldMapTests()
    {
        // A typeof alone doesn't make the runtime run a module's initializer. This call does,
        // before the screen is built from XML, and repeating it for each test is harmless because
        // the runtime runs the initializer only once.
        System.Runtime.CompilerServices.RuntimeHelpers.RunModuleConstructor(typeof(GameScene).Module.ModuleHandle);
        canvas = new SKCanvas(picture);
        var sheet = new SceneObject(stage, "sheet");
        sheet.Add<Layer>();
        foreach (var _ in stage.Screens.Build(sheet, [("worldUI.xml", """
            <Screen name="worldUI"><WorldMap name="world" rect="0 0 960 640" anchor="fill" degrees="360" middle="0.5 0.5" /></Screen>
            """u8.ToArray())])) { }
        Assert.Empty(stage.Screens.Faults);
        stage.Screens.Find("worldUI").Active = true;
        map = stage.Screens.Find("worldUI/world").Get<WorldMap>();
        map.Time = At("2026-03-21 12:00");
    }

    public void Dispose()
    {
        // The canvas draws into the bitmap's memory, so the bitmap is disposed of last.
        map.Object.Destroy();
        canvas.Dispose();
        picture.Dispose();
    }

    /// <summary>
    /// When it is noon in Greenwich, the sun is rising at a place west of it and setting at a place east of it, both equally far away.
    /// </summary>
    /// <param name="edge">The distance to these places in degrees of longitude: 180 at latitudes where the sun is up all day, 0 where it never rises.</param>
    [Theory]
    [InlineData("2026-03-21 12:00", 0, 90)]
    [InlineData("2026-03-21 12:00", 65, 90)]
    [InlineData("2026-03-21 12:00", -65, 90)]
    [InlineData("2026-06-21 12:00", 45, 115.8)]
    [InlineData("2026-06-21 12:00", 70, 180)]
    [InlineData("2026-06-21 12:00", -70, 0)]
    [InlineData("2026-12-21 12:00", 45, 64.2)]
    [InlineData("2026-12-21 12:00", 70, 0)]
    public void Night_begins_where_the_sun_sets(string time, float latitude, float edge)
    {
        var sun = Sun.At(DateTime.Parse(time));
        // Samples a whole circle of latitude in steps of 0.1 degrees. If 1,800 of the 3,600
        // samples are lit, that makes 180 degrees of daylight, half of it on each side of
        // Greenwich, so the edge is at 90.
        var light = Enumerable.Range(-1800, 3600).Count(longitude => sun.Height(latitude * MathF.PI / 180, longitude / 10f * MathF.PI / 180) > 0) / 10f;

        Assert.InRange(light / 2, edge - 1, edge + 1);
    }

    [Fact]
    public void The_picture_is_dark_where_it_is_night()
    {
        map.LookAt(0, 0);
        Assert.True(Light(480, 420) > 2 * Light(20, 420));
        map.Time = At("2026-03-21 00:00");
        Assert.True(2 * Light(480, 420) < Light(20, 420));

        // Draws before it reads, because a new Time shows only in the next frame.
        float Light(int x, int y)
        {
            Draw();
            return picture.GetPixel(x, y).Green;
        }
    }

    [Theory]
    [InlineData(1300)]
    [InlineData(9000)]
    public void Names_overlap_neither_each_other_nor_signs_even_across_the_180th_meridian(int world)
    {
        // The fixed seed gives the same places in each run. They lie within 40 degrees of the
        // 180th meridian, on both sides: 10 becomes -170, and -10 becomes 170.
        var random = new Random(5);
        var places = Enumerable.Range(0, 1500).Select(at => new MapPlace(random.Next(-60, 70), (random.Next(-400, 400) / 10f + 360) % 360 - 180, HolderColors.Nobody,
            "City " + at, at % 100 == 0 ? "mapArmy" : null)).ToList();
        var names = new MapNames(places, stage.Theme.Style("mapName").Text(), world, 1).Shown;

        // Without this check, a map that shows no names at all would pass.
        Assert.True(names.Count > 50);
        var boxes = names.Select(name => name.Box).Concat(places.Where(place => place.Sign != null).Select(place =>
        {
            var (middle, radius) = (Mercator.Place(place.Latitude, place.Longitude) * world, MapNames.Radius(place, world));
            return new SKRect(middle.X - radius, middle.Y - radius, middle.X + radius, middle.Y + radius);
        })).ToList();
        // The names' boxes come first in the list, so boxes[one] belongs to names[one]. Two signs
        // are never compared with each other, so they may overlap.
        for (var one = 0; one < names.Count; one++)
            for (var other = one + 1; other < boxes.Count; other++)
                for (var turn = -1; turn <= 1; turn++)
                {
                    // SKRect is a struct, so this is a copy, and the shift leaves the list alone.
                    // In a world 1300 wide, a box at 1295 moves to -5, where it can touch one at
                    // 5.
                    var moved = boxes[other];
                    moved.Offset(turn * world, 0);
                    if (boxes[one].IntersectsWith(moved)) Assert.Fail($"{names[one]} touches {boxes[other]}");
                }
    }

    [Fact]
    public void Holders_can_be_told_apart_by_how_light_or_dark_their_colors_are()
    {
        var light = HolderColors.Others.Select(color => 0.3 * color.Red + 0.59 * color.Green + 0.11 * color.Blue).Order().ToList();

        // Brightness runs from 0 to 255, so with gaps of more than 30 there is room for at most
        // nine colors.
        Assert.All(light.Zip(light.Skip(1)), pair => Assert.True(pair.Second - pair.First > 30));
    }

    [Fact]
    public void The_map_glides_without_garbage_and_then_rests()
    {
        map.Degrees = 60;
        map.Show([new MapPlace(-36.8f, 174.8f, HolderColors.Own, "Auckland", "mapHome"), new MapPlace(-13.8f, -171.8f, HolderColors.Of("WS"), "Apia")]);
        map.LookAt(-36.8f, 174.8f);
        Draw();
        // This long glide also makes the pictures that the short glide at the end of the test needs.
        map.GlideTo(-13.8f, -171.8f);
        var frames = 0;
        for (; map.Gliding; frames++) Draw();
        Assert.InRange(frames, 10, 70);
        // The glide has ended exactly at its target if the middle pixel has the color of the place
        // there.
        Assert.Equal(HolderColors.Of("WS"), picture.GetPixel(480, 320));

        stage.Advance(Clock.FrameLength);
        Assert.False(stage.NeedsDrawing);
        Assert.Equal(0, Garbage.Of(() => stage.Advance(Clock.FrameLength)));

        map.GlideTo(-15, -170);
        // Two frames go by unmeasured, so what the start of a glide allocates isn't counted.
        Draw();
        Draw();
        Assert.Equal(0, Garbage.Of(Draw));
    }

    [Fact]
    public void The_map_fills_its_box_after_the_box_has_grown()
    {
        map.LookAt(40, 0);
        map.Object.PlaceBox(0, 0, 960, 300, Anchor.TopLeft);
        Draw();
        canvas.Clear();
        Draw();
        Assert.Equal(0, picture.GetPixel(480, 620).Alpha);

        map.Object.PlaceBox(0, 0, 960, 640, Anchor.TopLeft);
        Draw();
        Assert.Equal(255, picture.GetPixel(480, 620).Alpha);
        // A box filled with one flat color would pass the check of alpha, so two pixels of the
        // same row are compared as well.
        Assert.NotEqual(picture.GetPixel(0, 620), picture.GetPixel(480, 620));
    }

    [Fact]
    public void The_map_fills_an_upright_box()
    {
        // More than three times as high as it is wide: a scale chosen for the width alone would
        // leave the bottom row empty.
        map.Object.PlaceBox(0, 0, 200, 640, Anchor.TopLeft);
        Draw();
        Assert.Equal(255, picture.GetPixel(100, 639).Alpha);
    }

    [Theory]
    [InlineData(3840, 2160)]
    [InlineData(2160, 3840)]
    public void The_land_isnt_painted_again_when_only_the_places_change_on_a_large_display(int width, int height)
    {
        var land = new LandPictures(16 * 512, Math.Min(width / View.DesignWidth, height / View.DesignHeight));
        // The two extra rows and columns are for pictures cut off at the edges. 3840 / 512 + 2 is
        // 9 and 2160 / 512 + 2 is 6, so 54 pictures are needed in either orientation.
        var seen = Enumerable.Range(0, height / 512 + 2).SelectMany(row => Enumerable.Range(0, width / 512 + 2).Select(column => row * land.Across + column)).ToList();
        // AsOrdered keeps the pictures in the order of their numbers, which the comparison below
        // relies on.
        var pictures = seen.AsParallel().AsOrdered().Select(land.Get).ToList();
        Assert.True(seen.Select(land.Get).SequenceEqual(pictures));
    }

    [Fact]
    public void Pictures_that_other_threads_make_are_shown_as_soon_as_they_are_ready()
    {
        // A second map, without a handler for improved pictures, supplies the color to wait for.
        using var atOnce = new WorldMapTests();
        atOnce.map.LookAt(0, 0);
        atOnce.Draw();
        var land = atOnce.picture.GetPixel(480, 420);

        stage.Sprites.Improved = () => { };
        map.LookAt(0, 0);
        // A finished picture reaches the bitmap only with a new frame, so each try draws again.
        // After Device.Patience, SpinUntil returns false and the test fails.
        Assert.True(SpinWait.SpinUntil(() =>
        {
            Draw();
            return picture.GetPixel(480, 420) == land;
        }, Device.Patience));

        // If the map is closed before the pictures are ready, they appear when it is opened again.
        map.LookAt(0, 180);
        // This frame makes the map ask for the pictures of the new place before it is closed.
        Draw();
        map.Object.Active = false;
        map.Object.Active = true;
        Assert.True(SpinWait.SpinUntil(() =>
        {
            Draw();
            return picture.GetPixel(480, 420) != land;
        }, Device.Patience));
    }

    private void Draw()
    {
        stage.Advance(Clock.FrameLength);
        stage.Draw(canvas);
    }

    /// <summary>
    /// Parse returns a time of unspecified kind, which the zero offset turns into UTC, so the
    /// result doesn't depend on the computer's time zone.
    /// </summary>
    private static long At(string time) => new DateTimeOffset(DateTime.Parse(time), TimeSpan.Zero).ToUnixTimeMilliseconds();
}
