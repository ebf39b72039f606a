/*
 * Checks the methods that add to and charge the player's stores, gems, medals and boxes. Gains and
 * losses go through the inc methods, which apply limits and log large changes. Prices go through
 * the dec methods, which return whether the player could pay. Each test starts from the same small
 * database.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class WalletTests
{
    private readonly GameState game = new("""
        {"playerInfo":{"money":{"curPoints":980,"maxPoints":1000},"material":{"curPoints":1200,"maxPoints":1000},"timeSand":{"curPoints":300,"maxPoints":1000},
        "gem":20,"items":{"box2":4}},"battles":{"gloryMedals":7}}
        """);

    [Fact]
    public void Resources_never_grow_above_their_limit_and_large_changes_are_logged()
    {
        // 980 + 50 is cut to 1000. Material starts above its limit, and even a loss brings it down
        // to the limit: 1200 - 100 gives 1000, not 1100. For time sand, a gain of 499 isn't logged
        // but one of 500 is, with the full amount although only part of it fits.
        game.incMoney(50);
        game.incMaterial(-100);
        game.incTimeSand(499);
        game.incTimeSand(500);
        Assert.Equal((1000, 1000, 1000), (game["playerInfo.money.curPoints"], game["playerInfo.material.curPoints"], game["playerInfo.timeSand.curPoints"]));

        game.incMoney(-1150);
        // Money may fall below zero, and the vacancy then includes the debt: 1000 + 150. Gems stop
        // at zero.
        Assert.Equal(-150, game["playerInfo.money.curPoints"]);
        Assert.Equal(1150, game.resourceVacancy("money"));

        game.incGem(10);
        game.incGem(11);
        game.incGem(-50);
        Assert.Equal(0, game["playerInfo.gem"]);
        Assert.Equal([("incMaterial", "Minus", -100), ("incTimeSand", "Plus", 500), ("incMoney", "Minus", -1150), ("incGem", "Plus", 11), ("incGem", "Minus", -50)],
            game.Events);
    }

    /// <summary>In a large city, many banks pay an income every few seconds.</summary>
    [Fact]
    public void Paying_an_income_allocates_hardly_any_memory() => Assert.InRange(Garbage.Of(() => game.incMoney(113)), 0, 1000);

    [Fact]
    public void A_charge_takes_either_the_whole_price_or_nothing()
    {
        Assert.False(game.decMoney(981));
        Assert.Equal(980, game["playerInfo.money.curPoints"]);
        Assert.True(game.decMoney(980) && game.decHonor(7) && game.decGem(0));
        Assert.Equal((0, 0, 20), (game["playerInfo.money.curPoints"], game["battles.gloryMedals"], game["playerInfo.gem"]));
        // Even a charge of 980 isn't logged here, unlike a large loss through incMoney.
        Assert.Empty(game.Events);
    }

    [Fact]
    public void Boxes_for_the_player_are_chosen_at_random_from_two_kinds()
    {
        (game.random, game.sync) = (new Random(1), new ToldChanges());
        game.incChest(-3);
        game.incChest(40);

        var (first, second) = (game["playerInfo.items.box1"], game["playerInfo.items.box2"]);
        // The 4 boxes from the start plus 40 new ones: the negative amount before them changed
        // nothing.
        Assert.Equal(44, first + second);
        Assert.InRange(first, 10, 30);
        Assert.Equal("PlayerItems", game.sync.ToString().Split(' ')[^1]);
    }
}
