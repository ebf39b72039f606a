/*
 * Checks where WindowPlace puts the game's window: at its stored place, moved and shrunk to fit,
 * or at a fresh place for a first start. A place travels as text, through Parse and ToString, and
 * On adapts it to the displays that are present. The displays are plain rectangles, so no real
 * screen is involved.
 */
using Quorvel.Desktop;
using SkiaSharp;

namespace Quorvel.Tests;

public class WindowPlaceTests
{
    /// <summary>
    /// The usable area starts 25 below the top and ends at 768. The second display adjoins it on
    /// the right and reaches from 1366 to 3286.
    /// </summary>
    private static readonly SKRectI Laptop = SKRectI.Create(0, 25, 1366, 743);
    private static readonly SKRectI Second = SKRectI.Create(1366, 0, 1920, 1080);

    /// <summary>
    /// The numbers are left, top, width and height, then two flags. A window at 1300 may stretch
    /// across both displays, but one at 4000 lies beyond them, and one at a top of 700 would show
    /// only 68 of its height. A width too large for an int and an empty text also lead to the place
    /// for a first start.
    /// </summary>
    [Theory]
    [InlineData("100 100 1280 600 0 0", true)]
    [InlineData("1500 50 1280 854 1 1", true)]
    [InlineData("1300 100 1280 600 0 0", true)]
    [InlineData("4000 100 1280 600 0 0", false)]
    [InlineData("100 700 1280 600 0 0", false)]
    [InlineData("100 -300 1280 600 0 0", false)]
    [InlineData("100 100 9999999999 600 0 0", false)]
    [InlineData("", false)]
    public void A_window_returns_to_its_last_place_only_if_it_can_be_reached_there(string text, bool back) =>
        Assert.Equal(back ? text : WindowPlace.First(Laptop, 1).ToString(), WindowPlace.Parse(text).On([Laptop, Second], 1).ToString());

    /// <summary>The larger display has been unplugged.</summary>
    [Theory]
    [InlineData("0 25 1920 1080 0 0")]
    [InlineData("100 100 1280 900 1 0")]
    [InlineData("1500 50 1280 600 0 1")]
    public void A_window_from_a_larger_display_fits_the_remaining_one(string text)
    {
        var place = WindowPlace.Parse(text).On([Laptop], 1);
        Assert.True(Laptop.Contains(place.Box));
        // The last three characters are the two flags, such as "1 0". They must survive although
        // the box changes.
        Assert.Equal(text[^3..], place.ToString()[^3..]);
    }

    /// <summary>
    /// The width grows with the scale: at 2, at least 2400 of the 3840 are used, which look like
    /// 1200 at a scale of 1.
    /// </summary>
    [Theory]
    [InlineData(1, 960, 1366)]
    [InlineData(2, 2400, 2560)]
    public void A_window_that_is_opened_for_the_first_time_fits_the_display(float scale, int least, int most)
    {
        var screen = scale == 1 ? Laptop : SKRectI.Create(0, 0, 3840, 2160);
        var place = WindowPlace.First(screen, scale);
        Assert.True(screen.Contains(place.Box));
        Assert.InRange(place.Box.Width, least, most);
        Assert.False(place.Maximized);
    }

    /// <summary>For the same small display with everything at twice its size, X11 reports 1366x768, and Wayland 683x384.</summary>
    [Theory]
    [InlineData(1366, 768, 2)]
    [InlineData(683, 384, 1)]
    public void On_a_small_display_that_shows_everything_large_the_window_opens_maximized_and_can_be_made_smaller(int width, int height, float scale)
    {
        var small = SKRectI.Create(0, 0, width, height);
        Assert.True(WindowPlace.First(small, scale).Maximized);
        // The same holds for a window from a larger display that has been unplugged.
        var place = WindowPlace.Parse("0 0 1920 1080 0 1").On([small], scale);
        // The text has 0 for maximized, so the small display alone causes that, while full screen
        // is taken over from the text.
        Assert.True(place.Maximized && place.FullScreen);
        var smallest = WindowPlace.Smallest([small, Second], scale);
        // The large second display must not raise the minimum above what fits the small one.
        Assert.True(smallest.Width < width && smallest.Height < height);
    }
}
