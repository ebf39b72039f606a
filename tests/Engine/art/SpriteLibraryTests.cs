/*
 * Builds small sprite libraries from XML recipes and checks the faults they report, the pixels
 * they draw and the memory they keep. Library() turns a recipe into a library, and PixelOf() draws
 * a sprite onto a small bitmap and reads one pixel back. MemoryUsed counts four bytes for a pixel,
 * so an expected figure tells how many pictures of which size are kept. In the tests about memory
 * the order of calls matters, because Scale, MemoryLimit, Prepare and drawing all change what is
 * kept. The tests of the game's own art load it through GameArt.Library() instead.
 */
using Quorvel.Engine;
using SkiaSharp;
using Xunit;

namespace Quorvel.Tests;

public class SpriteLibraryTests
{
    private static SpriteLibrary Library(string recipes) =>
        new([("a.xml", $"<Art><Sprite name='none' size='8 8'><Rect at='0 0 8 8' fill='#808080' /></Sprite>\n{recipes}</Art>")]);

    [Fact]
    public void The_games_sprites_colors_and_styles_have_no_faults()
    {
        var sprites = GameArt.Library();
        Assert.Empty(sprites.Problems);
        Assert.Empty(new Theme(sprites).Problems);
    }

    /// <summary>
    /// A sprite whose drawing reaches beyond its edges needs the attribute "bleed". Otherwise its shadow ends in a straight line. Backgrounds
    /// are different: they fill their pictures from side to side.
    /// </summary>
    [Fact]
    public void No_drawing_is_cut_off_at_the_edge_of_its_picture()
    {
        var sprites = GameArt.Library();
        // Sprites with nine slices and no bleed are left out, since they are meant to reach their
        // edges. Joining the names makes a failure list the sprites that are cut.
        Assert.Equal("", string.Join(' ', sprites.Names.Select(sprites.Get).Where(sprite => (sprite.NineSlice is null || sprite.Bleed > 0) && IsCut(sprite)).Select(sprite => sprite.Name)));

        static bool IsCut(Sprite sprite)
        {
            // An edge pixel with an alpha of 16 or less doesn't count as cut, so a shadow may fade
            // out there.
            const byte Faint = 16;
            // The bleed is added on both sides: a sprite 40 wide with a bleed of 8 gets a picture
            // 56 wide, and is drawn 8 pixels from its edges.
            using var bitmap = new SKBitmap((int)MathF.Round(sprite.Width + 2 * sprite.Bleed), (int)MathF.Round(sprite.Height + 2 * sprite.Bleed));
            using (var canvas = new SKCanvas(bitmap)) sprite.Draw(canvas, SKRect.Create(sprite.Bleed, sprite.Bleed, sprite.Width, sprite.Height), SKColors.White);
            var (right, bottom) = (bitmap.Width - 1, bitmap.Height - 1);
            bool Shows(int x, int y) => bitmap.GetPixel(x, y).Alpha > Faint;
            // A middle row that shows from the first pixel to the last marks a background, which
            // may touch the edges. This has to come before the check of the edges, which would
            // report it.
            if (Enumerable.Range(0, right + 1).All(x => Shows(x, bottom / 2))) return false;
            return Enumerable.Range(0, right + 1).Any(x => Shows(x, 0) || Shows(x, bottom)) || Enumerable.Range(0, bottom + 1).Any(y => Shows(0, y) || Shows(right, y));
        }
    }

    [Theory]
    [InlineData("<Sprite name='a'><Glyph kind='Anvi' at='1 1' /></Sprite>", "a.xml:2", "Anvi")]
    [InlineData("<Sprite name='a'>\n<Rect at='0 0 9 9' fill='brasss' /></Sprite>", "a.xml:3", "brasss")]
    [InlineData("<Sprite name='a'>\n\n<Rect at='0 0 9 9' fil='white' /></Sprite>", "a.xml:4", "fil")]
    [InlineData("<Sprite name='a'><Rect at='0 0 9' /></Sprite>", "a.xml:2", "4 numbers")]
    [InlineData("<Sprite name='a'><Rect at='0 0 9 9' fill='white>' /></Sprite>", "a.xml:2", "fill")]
    [InlineData("<Sprite name='a'><Space at='9 9'><Box size='9 9' h='9' color='white'><Rect on='left' at='0 0 9' /><Box size='5 5' h='5' color='white' /></Box><Box size='5 5' h='5' color='white' /></Space></Sprite>", "a.xml:2", "4 numbers")]
    [InlineData("<Sprite name='a'><Rct at='0 0 9 9' /></Sprite>", "a.xml:2", "Rct")]
    [InlineData("<Define name='D'><D /></Define><Sprite name='a'><D /></Sprite>", "a.xml:2", "itself")]
    [InlineData("<Define name='D' /><Define name='D' />", "a.xml:2", "twice")]
    [InlineData("<Family columns='name color'><Table>\nx white\ny</Table></Family>", "a.xml:4", "columns")]
    [InlineData("<Sprite name='a'></Art>", "a.xml:2", "Sprite")]
    public void A_fault_is_reported_with_its_place(string recipe, string place, string what)
    {
        // Single also fails if one fault leads to several messages, for example because reading
        // goes on after it with half a sprite.
        var problem = Assert.Single(Library(recipe).Problems);
        Assert.StartsWith(place + ":", problem);
        Assert.Contains(what, problem);
    }

    [Fact]
    public void A_missing_sprite_is_replaced_by_the_sprite_called_none()
    {
        var sprites = Library("");
        Assert.Null(sprites.Find("palace7"));
        // Find answers null for an unknown name, while Get returns the very same object as for
        // "none", so callers of Get can draw without checking.
        Assert.Same(sprites.Find("none"), sprites.Get("palace7"));
    }

    [Fact]
    public void A_family_makes_a_sprite_for_each_row()
    {
        // The names in braces are filled in from the columns of each row, both in the sprite's
        // name and in its drawing: the row "blue #0000FF" makes "blueBG" with a blue fill.
        var sprites = Library("<Family name='{name}BG' columns='name color' size='4 4'><Rect at='0 0 4 4' fill='{color}' /><Table>\nred #FF0000\nblue #0000FF\n</Table></Family>");
        Assert.Equal(["blueBG", "none", "redBG"], sprites.Names.Order());
        Assert.Equal(new SKColor(0, 0, 255), PixelOf(sprites.Get("blueBG"), new(0, 0, 4, 4), SKColors.White, 2, 2));
    }

    [Fact]
    public void A_stretched_sprite_is_tinted_and_its_borders_keep_their_width()
    {
        var sprites = Library("<Sprite name='a' size='9 9' slice='3 3 3 3'><Rect at='0 0 9 9' fill='white' /><Rect at='3 3 3 3' fill='black' /></Sprite>");
        var target = new SKRect(0, 0, 40, 30);
        // The left border is 3 pixels wide in the recipe and in the target, so x = 1 is white
        // times the green tint. At x = 5 the black middle has begun. If the whole sprite were
        // stretched from 9 to 40, the border would reach to 13 and this pixel would be green.
        Assert.Equal(new SKColor(0, 255, 0), PixelOf(sprites.Get("a"), target, new(0, 255, 0), 1, 15));
        Assert.Equal(SKColors.Black, PixelOf(sprites.Get("a"), target, new(0, 255, 0), 5, 15));
    }

    [Theory]
    [InlineData(40)]
    [InlineData(20)]
    public void A_sprite_is_drawn_in_the_right_tint_whatever_its_last_tint_was(float size)
    {
        var sprite = Library("<Sprite name='a' size='40 40'><Rect at='0 0 40 40' fill='#8040FF' /></Sprite>").Get("a");
        // The orange tint comes back after another one, and white comes back half transparent, so
        // a picture kept for an earlier tint would show up as a wrong color or alpha.
        foreach (var tint in new SKColor[] { SKColors.White, new(255, 128, 0), new(0, 255, 128), new(255, 128, 0), SKColors.White.WithAlpha(128) })
        {
            var pixel = PixelOf(sprite, new(0, 0, size, size), tint, 10, 10);
            // Each part of #8040FF (128, 64, 255) is multiplied by the same part of the tint. For
            // the tint (255, 128, 0) that gives about (128, 32, 0). GetPixel undoes the
            // multiplication by alpha, so the half transparent tint has the same expected color as
            // plain white.
            Assert.InRange(pixel.Red, 128 * tint.Red / 255 - 6, 128 * tint.Red / 255 + 6);
            Assert.InRange(pixel.Green, 64 * tint.Green / 255 - 6, 64 * tint.Green / 255 + 6);
            Assert.InRange(pixel.Blue, 255 * tint.Blue / 255 - 6, 255 * tint.Blue / 255 + 6);
            Assert.InRange(pixel.Alpha, tint.Alpha - 8, tint.Alpha + 8);
        }
    }

    /// <summary>On a display with 5120x2880 pixels, the land of a city is wider than any picture may be.</summary>
    [Fact]
    public void A_sprite_that_is_too_large_for_a_picture_is_drawn_whole_from_a_single_smaller_one()
    {
        var library = Library("<Sprite name='a' size='2000 4'><Rect at='0 0 1000 4' fill='#FF0000' /><Rect at='1000 0 1000 4' fill='#0000FF' /></Sprite>");
        // The target is 16,000 pixels wide, eight times the recipe. The pixel at 5 lies 12,005
        // pixels from its left edge, which is about 1,500 in the recipe and so in the blue half.
        // Drawing twice shows that the second time adds no picture.
        for (var i = 0; i < 2; i++) Assert.Equal(new SKColor(0, 0, 255), PixelOf(library.Get("a"), new(-12_000, 0, 4000, 32), SKColors.White, 5, 16));
        // At a width of 8192 instead of 16,000, the height of 32 shrinks to 16.4 and is rounded up
        // to 17.
        Assert.Equal(4 * 8192 * 17, library.MemoryUsed);
    }

    [Fact]
    public void A_stretched_sprite_looks_the_same_each_time_it_is_drawn()
    {
        var sprite = Library("<Sprite name='a' size='9 9' bleed='1' slice='3 3 3 3'><Rect at='0 0 9 9' fill='white>#FF0000' /><Rect at='3 3 3 3' fill='black>#0000FF' /></Sprite>").Get("a");
        var pictures = new List<byte[]>();
        for (var i = 0; i < 3; i++)
        {
            using var surface = SKSurface.Create(new SKImageInfo(60, 60));
            // This scale puts the edges between pixels: the left edge at 2 lands at 2.67. There,
            // two ways of drawing the same sprite would differ most easily.
            surface.Canvas.Scale(4f / 3);
            sprite.Draw(surface.Canvas, new(2, 2, 30.2f, 20.4f), SKColors.White);
            pictures.Add(surface.PeekPixels().GetPixelSpan<byte>().ToArray());
        }
        // Without this, blank pictures would pass the comparison below.
        Assert.Contains(pictures[0], part => part != 0);
        // A sliced sprite is kept as a picture only after two drawings in one size, so the first
        // and the third drawing can come about differently. Rounding may change a byte by 1.
        for (var i = 0; i < pictures[0].Length; i++) Assert.InRange(pictures[0][i] - pictures[2][i], -1, 1);
    }

    [Fact]
    public void Drawing_again_allocates_nothing()
    {
        var sprites = Library("<Sprite name='a' size='9 9' slice='3 3 3 3'><Rect at='0 0 9 9' /></Sprite>");
        // The sprites are looked up before the measurement, so it covers drawing alone: plain,
        // tinted and sliced.
        var (plain, sliced) = (sprites.Get("none"), sprites.Get("a"));
        using var surface = SKSurface.Create(new SKImageInfo(40, 40));
        var canvas = surface.Canvas;
        void Draw()
        {
            plain.Draw(canvas, new(1, 1, 9, 9), SKColors.White);
            plain.Draw(canvas, new(1, 1, 9, 9), SKColors.Red);
            sliced.Draw(canvas, new(0, 0, 30, 20), SKColors.White);
        }
        Assert.Equal(0, Garbage.Of(() =>
        {
            for (var i = 0; i < 50; i++) Draw();
        }));
    }

    [Fact]
    public async Task Pictures_are_made_for_the_windows_scale_and_dropped_when_memory_is_short()
    {
        var sprites = Library("<Sprite name='a' size='100 100'><Rect at='0 0 100 100' /></Sprite><Sprite name='b' size='100 100'><Rect at='0 0 100 100' /></Sprite>");
        await sprites.Prepare([("a", 100), ("b", 100)]);
        Assert.Equal(2 * 100 * 100 * 4, sprites.MemoryUsed);
        sprites.Scale = 2;
        // Pictures made for the old scale no longer count once the scale changes. The same sprite
        // then takes 200 x 200 pixels instead of 100 x 100.
        Assert.Equal(0, sprites.MemoryUsed);
        await sprites.Prepare([("a", 100)]);
        Assert.Equal(200 * 200 * 4, sprites.MemoryUsed);
        // There is room for exactly one picture at this scale, so preparing "b" pushes out "a" and
        // the sum stays the same.
        sprites.MemoryLimit = 200 * 200 * 4;
        await sprites.Prepare([("b", 100)]);
        Assert.Equal(200 * 200 * 4, sprites.MemoryUsed);
        // A sprite whose picture was dropped can still be drawn.
        Assert.Equal(SKColors.White, PixelOf(sprites.Get("a"), new(0, 0, 50, 50), SKColors.White, 25, 25));
    }

    [Fact]
    public async Task Old_pictures_are_shown_while_a_window_is_resized()
    {
        var sprites = Library("<Sprite name='a' size='100 100'><Rect at='0 0 100 100' /></Sprite>");
        var better = new TaskCompletionSource();
        // SetResult throws when it is called a second time, so this test also relies on a single
        // report of an improvement.
        sprites.Improved = better.SetResult;
        await sprites.Prepare([("a", 100)]);
        sprites.Scale = 2;
        Assert.Equal(SKColors.White, PixelOf(sprites.Get("a"), new(0, 0, 50, 50), SKColors.White, 25, 25));
        // The limit makes the test fail instead of hanging if no better picture is ever reported.
        await better.Task.WaitAsync(Device.Patience);
        Assert.NotEqual(100 * 100 * 4, sprites.MemoryUsed);
    }

    /// <summary>
    /// Whenever the player zooms, an old picture of the city's land is shown until the new one is finished. Otherwise, the land would be black
    /// for a moment.
    /// </summary>
    [Fact]
    public async Task A_picture_shown_in_place_of_an_unfinished_one_is_kept_when_memory_is_short()
    {
        var sprites = Library("<Sprite name='land' size='1000 1000'><Rect at='0 0 1000 1000' /></Sprite><Sprite name='house' size='10 10'><Rect at='0 0 10 10' /></Sprite>");
        sprites.Improved = static () => { };
        await sprites.Prepare([("land", 1000)]);
        // No picture fits into one byte, so preparing the house has to look for something to drop,
        // and the land's old picture is the candidate.
        sprites.MemoryLimit = 1;
        var land = sprites.Get("land");
        Assert.Equal(SKColors.White, PixelOf(land, new(0, 0, 8000, 8000), SKColors.White, 25, 25));
        await sprites.Prepare([("house", 10)]);
        Assert.Equal(SKColors.White, PixelOf(land, new(0, 0, 8000, 8000), SKColors.White, 25, 25));
    }

    /// <summary>
    /// Each frame draws the land first. If only the time of the last use counted, the land would be the first picture to be dropped, although
    /// it takes the longest to make.
    /// </summary>
    [Fact]
    public void When_memory_is_short_only_pictures_that_are_no_longer_on_the_screen_are_dropped()
    {
        var sprites = Library("<Sprite name='land' size='50 50'><Rect at='0 0 50 50' /></Sprite><Sprite name='house' size='10 10'><Rect at='0 0 10 10' /></Sprite>"
            + "<Sprite name='tree' size='10 10'><Rect at='0 0 10 10' /></Sprite>");
        sprites.MemoryLimit = 1;
        Draw("land");
        Draw("land", "house");
        // The land was drawn in this frame as well as in the last, so it stays beside the house
        // although both exceed the limit: 10,000 + 400 bytes.
        Assert.Equal((50 * 50 + 10 * 10) * 4, sprites.MemoryUsed);
        Draw("house");
        Draw("house", "tree");
        // The frame before the last one drew the house alone, so the land may go when the tree
        // needs memory. House and tree remain with 400 bytes each.
        Assert.Equal(2 * 10 * 10 * 4, sprites.MemoryUsed);

        void Draw(params string[] names)
        {
            // Marks where a frame starts. Without it the library couldn't tell the pictures on the
            // screen from those of earlier frames.
            sprites.BeginDrawing();
            foreach (var sprite in names.Select(sprites.Get)) PixelOf(sprite, new(0, 0, sprite.Width, sprite.Height), SKColors.White, 5, 5);
        }
    }

    /// <summary>To show the player where to press, the guide draws a ring that grows from nothing again and again.</summary>
    [Fact]
    public void A_sprite_that_grows_from_nothing_leaves_no_pictures_behind()
    {
        var sprites = Library("");
        using var surface = SKSurface.Create(new SKImageInfo(8, 8));
        surface.Canvas.Scale(0);
        for (var i = 0; i < 3; i++) sprites.Get("none").Draw(surface.Canvas, new(0, 0, 8, 8), SKColors.White);
        Assert.Equal(0, sprites.MemoryUsed);
    }

    [Fact]
    public void A_panel_that_grows_with_each_frame_takes_no_memory()
    {
        var sprites = Library("<Sprite name='a' size='30 30' slice='10 10 10 10'><Rect at='0 0 30 30' /><Rect at='0 0 30 9' fill='black' /></Sprite>");
        Draw(40);
        var before = sprites.MemoryUsed;
        // Each width occurs once, so none of these sizes earns a picture. The widths end at 63
        // because PixelOf's bitmap has 64 pixels.
        for (var width = 41; width < 64; width++) Draw(width);
        Assert.Equal(before, sprites.MemoryUsed);
        // A picture is kept only after the panel has been drawn twice in the same size.
        Draw(40);
        Assert.Equal(before + 40 * 40 * 4, sprites.MemoryUsed);

        void Draw(int width) => PixelOf(sprites.Get("a"), new(0, 0, width, width), SKColors.White, 20, 20);
    }

    /// <summary>
    /// Draws at a scale of 1 onto a new bitmap each time, so nothing from an earlier drawing can be
    /// read. The target may reach beyond the bitmap, but x and y must lie between 0 and 63.
    /// </summary>
    private static SKColor PixelOf(Sprite sprite, SKRect target, SKColor tint, int x, int y)
    {
        using var bitmap = new SKBitmap(64, 64);
        using var canvas = new SKCanvas(bitmap);
        sprite.Draw(canvas, target, tint);
        canvas.Flush();
        return bitmap.GetPixel(x, y);
    }
}
