/*
 * Checks that the game's theme and sprites fit together: buildings have their pictures, texts have
 * few sizes and enough contrast, and control states and color codes lead to the right sprites and
 * colors. The library and the theme are built once and shared by the tests, which only read them.
 * Contrast() rests on Luminance(), and that on Linear().
 */
using Quorvel.Engine;
using SkiaSharp;
using Xunit;

namespace Quorvel.Tests;

public class ThemeTests
{
    private static readonly SpriteLibrary Sprites = GameArt.Library();
    private static readonly Theme Theme = new(Sprites);

    [Theory]
    [InlineData("Palace", 6), InlineData("EvolutionLab", 4), InlineData("Bank", 4), InlineData("Treasury", 5)]
    [InlineData("Factory", 6), InlineData("Warehouse", 6), InlineData("Barrack", 6), InlineData("Camp", 5)]
    [InlineData("BlackSuite", 4), InlineData("Cemetery", 5), InlineData("ForeignMinistry", 3), InlineData("Intelligence", 6)]
    public void Each_building_has_a_picture_for_each_age(string type, int ages)
    {
        // Sprite names start with a small letter and end with the age, so "EvolutionLab" is looked
        // up as "evolutionLab1" to "evolutionLab4".
        var name = char.ToLowerInvariant(type[0]) + type[1..];
        Assert.All(Enumerable.Range(1, ages), age => Assert.NotNull(Sprites.Find(name + age)));
    }

    [Fact]
    public void Texts_have_four_sizes_and_no_others() =>
        Assert.All(Theme.StyleNames, name => Assert.Contains(Theme.Style(name).Text().Size, new[] { 22f, 15, 13, 11 }));

    [Theory]
    [InlineData("label"), InlineData("text"), InlineData("good"), InlineData("bad"), InlineData("small")]
    public void Texts_are_easy_to_read_on_parchment(string style)
    {
        var contrast = Contrast(Theme.Style(style).Text().Color, Theme.Color("paperLow"));
        // 4.5 is the least contrast that the WCAG guidelines ask of normal text at level AA.
        Assert.True(contrast >= 4.5, $"{contrast:0.0}");
    }

    [Fact]
    public void A_control_state_without_its_own_sprite_uses_the_sprite_of_the_normal_state()
    {
        var primary = Theme.Style("primary");
        Assert.Equal("buttonGoldPressed", primary.Background(ControlState.Pressed)!.Name);
        Assert.Equal("buttonGold", primary.Background(ControlState.Normal)!.Name);
        Assert.Equal("panel", Theme.Style("panel").Background(ControlState.Hover)!.Name);
        Assert.NotEqual(primary.Text(), primary.Text(ControlState.Disabled));
    }

    [Fact]
    public void Color_codes_are_replaced_by_the_themes_colors_and_any_other_color_stays_as_it_is()
    {
        var styled = new SKColor(1, 2, 3);
        Assert.Equal(styled, Theme.CodeColors.Text(new(1, 1, 1, 1), styled));
        Assert.Equal(Theme.Color("muted"), Theme.CodeColors.Text(new(0, 1, 1, 1), styled));
        // The code's alpha carries over to the theme's color: .5 of 255 is rounded to 128.
        Assert.Equal(Theme.Color("muted").WithAlpha(128), Theme.CodeColors.Text(new(0, 1, 1, .5f), styled));
        Assert.Equal(new SKColor(255, 0, 255), Theme.CodeColors.Image(new(1, 0, 1, 1)));
    }

    /// <summary>
    /// Gives 1 for equal colors and 21 for black on white, in whichever order they come.
    /// </summary>
    private static double Contrast(SKColor a, SKColor b)
    {
        var (x, y) = (Luminance(a) + .05, Luminance(b) + .05);
        return Math.Max(x, y) / Math.Min(x, y);
    }

    private static double Luminance(SKColor c) => .2126 * Linear(c.Red) + .7152 * Linear(c.Green) + .0722 * Linear(c.Blue);

    /// <summary>
    /// Undoes the gamma curve of sRGB, because brightness can only be added up in linear light.
    /// Dark values lie on the curve's straight part.
    /// </summary>
    private static double Linear(byte part) => part / 255d is var v && v <= .03928 ? v / 12.92 : Math.Pow((v + .055) / 1.055, 2.4);
}
