/*
 * Pins the thresholds that a scroll's power crosses, using a GameState built from a line of JSON
 * instead of a client and server.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class ScrollPowerTests
{
    [Theory]
    [InlineData(-1, 0, 0, 2)]
    [InlineData(0, 1, 0, 2)]
    [InlineData(10, 1, 5, 3)]
    [InlineData(11, 2, 0, 3)]
    [InlineData(25, 2, 5, 4)]
    [InlineData(45, 3, 5, 5)]
    [InlineData(70, 4, 5, 6)]
    [InlineData(100, 5, 5, 0)]
    public void A_scrolls_power_decides_its_color_its_stars_and_how_much_power_the_next_activation_adds(int power, int colour, int stars, int next)
    {
        var game = new GameState("""{"scrolls":{"scroll18":{"power":0}}}""");
        game.d.db["scrolls"]["scroll18"].SetField("power", power);
        Assert.Equal((colour, stars, next), (game.getScrollQuality("scroll", "scroll18"), game.scrollPowerToStar(power), game.getScrollPowerInc(power)));
        // Both read as 0 instead of failing: the state has no record of scroll19, and the type
        // "item" has no power even with a scroll's id.
        Assert.Equal((0, 0), (game.getScrollPower("scroll", "scroll19"), game.getScrollPower("item", "scroll18")));
    }
}
