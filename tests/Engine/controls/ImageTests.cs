/*
 * Draws images and masks onto bitmaps of 100 x 100 pixels and checks which pixels show and which
 * points react to a press. Draw() puts an image into a box and returns the picture, from which the
 * tests read the alpha at chosen points. The points lie close to the expected edges, so a wrong
 * scale or offset changes the result.
 */
using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Tests;

public class ImageTests
{
    private static readonly Sprite Red = new SpriteLibrary([("test", """<Art><Sprite name="red" size="40 40"><Rect at="0 0 40 40" fill="#FF0000" /></Sprite></Art>""")]).Get("red");

    /// <summary>
    /// The image needs a scene object before it is drawn, since its size is read from there. The
    /// caller has to dispose of the bitmap.
    /// </summary>
    private static SKBitmap Draw(Image image, float width = 100, float height = 100)
    {
        new SceneObject(new Stage(), "image") { Size = new(width, height) }.Add(image);
        var bitmap = new SKBitmap(100, 100);
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear();
        image.Draw(canvas, image.Object.Size);
        return bitmap;
    }

    [Theory]
    [InlineData(FillMode.Horizontal, false, 0.25f, "x.. x..")]
    [InlineData(FillMode.Horizontal, true, 0.25f, "..x ..x")]
    [InlineData(FillMode.Vertical, false, 0.25f, "... xxx")]
    [InlineData(FillMode.Vertical, true, 0.25f, "xxx ...")]
    [InlineData(FillMode.Radial, false, 0.25f, "..x ...")]
    [InlineData(FillMode.Radial, true, 0.75f, "xx. xxx")]
    [InlineData(FillMode.Radial, true, 0f, "... ...")]
    [InlineData(FillMode.Horizontal, false, 1f, "xxx xxx")]
    public void The_fill_mode_decides_which_part_of_the_image_is_shown(FillMode mode, bool reverse, float fill, string expected)
    {
        using var picture = Draw(new Image { Sprite = Red, FillMode = mode, FillReverse = reverse, Fill = fill });
        // The expected text shows the top row and then the bottom row, each at the left, middle
        // and right. The middle is 48 and not 50, so it lies clearly left of the center: a radial
        // fill of a quarter runs clockwise from the top and misses it.
        string Row(int y) => string.Concat(new[] { 10, 48, 90 }.Select(x => picture.GetPixel(x, y).Alpha > 128 ? 'x' : '.'));
        Assert.Equal(expected, $"{Row(10)} {Row(90)}");
    }

    [Fact]
    public void A_press_next_to_the_shape_reaches_the_object_behind_it()
    {
        var house = new SpriteLibrary([("test", """<Art><Sprite name="house" size="40 40" bleed="8"><Rect at="10 20 20 20" fill="#FF0000" shadow="4 0 4" /></Sprite></Art>""")]).Get("house");
        var image = new Image { Sprite = house, PressedByShape = true, PreserveAspect = true };
        new SceneObject(new Stage(), "building") { Size = new(200, 80) }.Add(image);
        bool Hit(float x, float y) => image.Covers(new(x, y), image.Object.Size);
        // The sprite is doubled to 80 x 80 and starts at x = 60, so the shape covers 80 to 120
        // across and 40 to 80 down. The other points lie above the shape, beside it within the
        // picture, and outside the picture.
        Assert.Equal([true, false, false, false], [Hit(100, 60), Hit(100, 20), Hit(72, 60), Hit(20, 60)]);
        image.PressedByShape = false;
        Assert.True(Hit(20, 60));
    }

    [Fact]
    public void An_image_that_keeps_its_proportions_is_centered_in_its_box()
    {
        using var picture = Draw(new Image { Sprite = Red, PreserveAspect = true }, 100, 40);
        // The square is 40 wide in a box of 100, so it reaches from 30 to 70.
        Assert.Equal((0, 255, 0), (picture.GetPixel(28, 20).Alpha, picture.GetPixel(32, 20).Alpha, picture.GetPixel(72, 20).Alpha));
    }

    [Fact]
    public void A_drawing_fills_its_box_if_the_empty_space_around_it_is_trimmed()
    {
        var house = new SpriteLibrary([("test", """<Art><Sprite name="house" size="40 40" bleed="8"><Rect at="4 20 20 20" fill="#FF0000" shadow="4 0 4" /></Sprite></Art>""")]).Get("house");
        using var picture = Draw(new Image { Sprite = house, Trimmed = true }, 100, 60);
        // The shape of 20 x 20 is enlarged to 60 x 60, as high as the box, and centered from 20 to
        // 80. Bleed and shadow don't count towards its size.
        Assert.Equal([false, true, true, false], new[] { (10, 30), (24, 4), (76, 56), (90, 5) }.Select(at => picture.GetPixel(at.Item1, at.Item2).Alpha > 128));
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(25, 0.75)]
    [InlineData(50, 0.5)]
    [InlineData(90, 0.1)]
    [InlineData(100, 0)]
    public void Dissolving_removes_the_given_percentage_of_the_image(float amount, double share)
    {
        var image = new Image { Sprite = Red };
        image.SetFloat("_SliceAmount", amount);
        Assert.Equal(amount, image.GetFloat("_SliceAmount"));
        using var picture = Draw(image);
        // The undissolved image fills the bitmap, so the average alpha is the share that is left.
        Assert.InRange(picture.Pixels.Average(p => p.Alpha / 255.0), share - 0.04, share + 0.04);
    }

    [Fact]
    public void Whatever_is_outside_the_round_corners_of_a_mask_is_hidden_and_cant_be_pressed()
    {
        var mask = new Mask { Radius = 20 };
        var size = new Vector2(100, 100);
        using var bitmap = new SKBitmap(100, 100);
        using var canvas = new SKCanvas(bitmap);
        mask.BeforeChildren(canvas, size);
        // Clear respects the canvas's clip, so it paints just what the mask lets through between
        // the two calls.
        canvas.Clear(SKColors.Red);
        mask.AfterChildren(canvas, size);
        // Drawing and pressing must agree at each point. With a radius of 20, (2, 2) is about 25
        // from the center of its corner and so outside, while (10, 10) is about 13 away and
        // inside.
        foreach (var (x, y) in new[] { (2, 2), (97, 97), (10, 10), (50, 0), (99, 50), (50, 50) })
            Assert.Equal(bitmap.GetPixel(x, y).Alpha > 128, mask.LetsThrough(new(x + 0.5f, y + 0.5f), size));
        // The loop would also pass with a mask that hides nothing.
        Assert.False(mask.LetsThrough(new(2, 2), size));
    }
}
