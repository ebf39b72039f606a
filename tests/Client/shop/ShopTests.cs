/*
 * Checks the prices, amounts and deliveries of the shop on a small set of game data whose numbers
 * can be followed by hand. ShopTerms and the getShopItem methods say what a package costs and
 * gives, and buyPackage takes the payment and delivers. The tests compare both sides, so that a
 * player pays what he was shown, and a refused purchase leaves the data as it was. One test uses
 * the data of BattleWorld instead, to show that gems can't be turned into more gems by way of the
 * brotherhood.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class ShopTests
{
    private const long Now = 1_800_000_000_000;

    /// <summary>
    /// Many numbers sit right at a limit: the money store has room for 5 more, and the player holds
    /// 100 gems, 100 coins of the brotherhood and 100 of the arena. Building 2 is a palace of level
    /// 3 that is being upgraded, which blocks the palace package until a test ends the upgrade.
    /// </summary>
    private readonly GameState game = new("""
        {"playerInfo":{"gem":100,"broCoin":100,"prestige":0,"palaceLv":3,"arena":{"arenaCoin":100},"vip":{"currentPoints":0},"items":{"allAtk1Day":0,"navyAtk1Day":0,"ShadowCard":0},"king":{"sceptreGreen":0,"chest":{"nextChestReset":9000000000000}},
          "advancedBuff":{"DoubleLoot":0,"DoubleGold":0},"dailyResourceControl":{"moneyLoot":70,"moneyLimit":80},"money":{"curPoints":95,"maxPoints":100,"doubleUntil":0},"timeSand":{"curPoints":0,"maxPoints":1}},
         "battles":{"maxAtkTimes":0},"buildings":{"palaceLv":3,"barrackLv":4,"buildingCount":2,"2":{"type":"Palace","lv":3,"upgrading":true,"upgradeUntil":5}},
         "Buildings":{"Palace":{"lv5":{"maxTimeSand":500,"maxAtkTimes":9,"expGained":130}}},
         "councils":{"current":{"shopBuff":15}},
         "gameSettings":{"broControl":{"moneyMulti":1,"timeSandMulti":20},"resControlv2":{"th5":{"moneyLimit":900}},
          "vip":{"v1":{"shopBonus":3},"v2":{"points":50}},
          "constControl":{"SHOP_RES_MONEY_EXPONENT":100,"SHOP_RES_MONEY_TIMES":100},
          "itemControl":{"allAtk1Day":{"scope":"all","gemPrice":61},"navyAtk1Day":{"scope":"navy","gemPrice":30},"ShadowCard":{"gemPrice":20},"shadowCard":{"gemPriceMax":200}},
          "itemControlV2":{"DoubleLoot":{"palaceRatio":50,"gemPrice":3,"normalPrice":5,"time":3000000},"DoubleGold":{"gemPrice":3,"time":60},"PalacePkgLv5":{"gemPrice":90},"ReduceWWTS":{"gemPrice":1,"vipLv":2}},
          "shopControl":{"vipBonus":10,"firstPurchaseBonus":100,"treasure":{"gemPkg1":{"gem":30}},
            "resource":{"money5":{"goodType":"money","refill":50},"money1":{"goodType":"money","refill":10}},
            "item":{"exp":{"goodType":"exp","amount":200,"price":20},"scroll":{"goodType":"scroll","amount":5,"price":1}},
            "arena":{"small":{"goodType":"money","amount":5,"price":100},"large":{"goodType":"money","amount":6,"price":1},"expensive":{"goodType":"gem","amount":1,"price":101}},
            "brotherhood":{"staff":{"goodType":"sceptre","goodQuality":"Green","amount":2,"price":40},"part":{"goodType":"money","share":5,"perCoin":2},"gems":{"goodType":"gem","amount":5,"price":30,"gift":72}}}}}
        """);

    private readonly ToldChanges told = new();

    /// <summary>
    /// The clock stands still at Now, so the end times in the test cases can be written as plain
    /// numbers.
    /// </summary>
    public ShopTests() => (game.sync, game.d.serverTime) = (told, Now);

    [Fact]
    public void A_gift_of_gems_is_doubled_the_first_time_and_gets_a_smaller_bonus_after_that()
    {
        // The package holds 30 gems, and the first purchase gives 60 whatever the last argument
        // is. Once gemPkg1Purchased is set, the extra 30 shrink to 4 or 8, and the last argument
        // decides which.
        Assert.Equal((60, 60), (game.getShopItemGoodNr("treasure", "gemPkg1", false), game.getShopItemGoodNr("treasure", "gemPkg1", true)));
        game.d.db["playerInfo"].SetField("gemPkg1Purchased", true);
        Assert.Equal((34, 38), (game.getShopItemGoodNr("treasure", "gemPkg1", false), game.getShopItemGoodNr("treasure", "gemPkg1", true)));
    }

    /// <summary>
    /// money5 fills 50 percent of the free space, and halves are rounded to the even number: 5 free
    /// give 2.5 and so 2, 7 free give 3.5 and so 4, 3 free give 1.5 and so 2. A full store gets 0,
    /// yet the price doesn't fall below 1.
    /// </summary>
    [Theory]
    [InlineData(95, 2, 2)]
    [InlineData(93, 4, 4)]
    [InlineData(97, 2, 2)]
    [InlineData(100, 0, 1)]
    public void A_refill_fills_a_share_of_the_free_space_in_the_store(int held, int amount, int price)
    {
        game.d.db["playerInfo"]["money"].SetField("curPoints", held);
        Assert.Equal((amount, price), (game.getShopItemGoodNr("resource", "money5", false), game.getShopItemGemPriceNr("resource", "money5")));
        Assert.Equal(held < 100, new ShopTerms(game, "resource", "money5").hasRoom);
        // With 3 free, money1 would add 10 percent of that, 0.3, which rounds to 0. The package
        // then counts as having no room, although the store isn't full.
        Assert.False(held == 97 && new ShopTerms(game, "resource", "money1").hasRoom);
    }

    /// <summary>
    /// ShadowCard costs 200, which is the gemPriceMax of the separate entry shadowCard, and not its
    /// own gemPrice of 20. A package that doesn't exist has the price 0.
    /// </summary>
    [Theory]
    [InlineData("playerItem", "allAtk1Day", 30)]
    [InlineData("playerItem", "navyAtk1Day", 30)]
    [InlineData("playerItem", "ShadowCard", 200)]
    [InlineData("playerItemV2", "DoubleLoot", 4)]
    [InlineData("playerItemV2", "PalacePkgLv5", 90)]
    [InlineData("arena", "none", 0)]
    public void A_package_costs_the_price_that_is_shown(string category, string package, int price)
    {
        Assert.Equal(price, new ShopTerms(game, category, package).price);
        // With 300 gems, even the dearest package here is affordable.
        game.d.db["playerInfo"].SetField("gem", 300);
        var bought = game.buyPackage(category, package);
        // Some of these purchases are refused, such as the palace package during the upgrade. The
        // gems must then still be 300, so the expected price depends on the result.
        Assert.Equal(300 - (bought ? price : 0), game["playerInfo.gem"]);
    }

    /// <summary>
    /// The columns are the category, the package, the values stored afterwards and what was
    /// reported to game.sync. Durations are in seconds and end times in milliseconds: DoubleGold
    /// lasts 60, so it ends 60,000 after Now. The arena's small package fits exactly, as 95 + 5 =
    /// 100, and takes all 100 coins. The brotherhood's part gives 5 percent of a store of 100, and
    /// at 2 per coin its price of 2.5 is charged as 3.
    /// </summary>
    [Theory]
    [InlineData("playerItem", "allAtk1Day", "playerInfo.items.allAtk1Day=1 playerInfo.gem=70", "PlayerItems")]
    [InlineData("playerItemV2", "DoubleLoot", "playerInfo.advancedBuff.DoubleLoot=1803000000000 playerInfo.gem=96", "")]
    [InlineData("playerItemV2", "DoubleGold", "playerInfo.money.doubleUntil=1800000060000", "")]
    [InlineData("item", "exp", "playerInfo.prestige=200 playerInfo.gem=80", "")]
    [InlineData("arena", "small", "playerInfo.money.curPoints=100 playerInfo.arena.arenaCoin=0", "ArenaData")]
    [InlineData("brotherhood", "staff", "playerInfo.king.sceptreGreen=2 playerInfo.broCoin=60", "KingData")]
    // The price is 30 if the player would earn at most 72 points by giving away full stores. Here he would earn 120, so the price is 50.
    [InlineData("brotherhood", "gems", "playerInfo.gem=105 playerInfo.broCoin=50", "")]
    [InlineData("brotherhood", "part", "playerInfo.money.curPoints=100 playerInfo.broCoin=97", "")]
    public void A_purchase_is_paid_for_and_delivered_and_its_changes_are_marked_for_upload(string category, string package, string stored, string marked)
    {
        Assert.True(game.buyPackage(category, package));
        game.Holds(stored);
        Assert.Equal(marked, told.ToString());
    }

    /// <summary>
    /// A player buys gems with the coins that he gets for gifts to his brotherhood. The price rises with his stores, because full stores bring him more coins.
    /// If the price depended only on how much money he can store, a player without treasuries could get gems very cheaply by giving time sand.
    /// </summary>
    [Fact]
    public void The_price_of_gems_doesnt_depend_on_which_resource_the_player_gives_to_his_brotherhood()
    {
        // Full stores are now worth 6 * 20 = 120 points through time sand alone, just as 100 * 1 +
        // 1 * 20 = 120 in the fixture. The price therefore stays at 30 * 120 / 72 = 50.
        game.d.db["playerInfo"]["money"].SetField("maxPoints", 0);
        game.d.db["playerInfo"]["timeSand"].SetField("maxPoints", 6);
        Assert.Equal(50, new ShopTerms(game, "brotherhood", "gems").price);
    }

    /// <summary>
    /// What a player gets for gems can be given to the brotherhood, and the coins for that buy gems. Here, he gives everything away, wins each battle, and
    /// has a city as large as his palace allows.
    /// </summary>
    [Fact]
    public void Neither_stamina_nor_a_doubled_income_brings_more_gems_than_it_costs()
    {
        // This local variable hides the field of the same name, so nothing below uses the small
        // data set above.
        var game = BattleWorld.Game();
        var (player, settings, table) = (game.d.db["playerInfo"], game.d.db["gameSettings"], game.d.db["Buildings"]);
        var (worth, gems, stamina) = (settings["broControl"], settings["shopControl"]["brotherhood"]["gemPkg"], game.getStaminaMax());
        var minutes = settings["vip"].Long("streak" + game.getVIPStreakMaxByLv(DataEngine.HighestVIPLevel));
        for (var palace = 1; palace <= 10; palace++)
        {
            game.d.db["buildings"].SetField("palaceLv", palace);
            // The stores must be set before Gems is called, because the price of gemPkg rises with
            // what they can hold. They get the most that the palace level allows.
            foreach (var (store, most) in new[] { ("money", All("Treasury", "maxMoney")), ("material", All("Warehouse", "maxMaterial")), ("civilizationRes", All("EvolutionLab", "maxCivRes")),
                ("timeSand", table.Long("Palace", "lv" + palace, "maxTimeSand")) }) player[store].SetField("maxPoints", most);
            // gold is what all banks together produce in a minute. finds is the worth of three
            // scrolls and three items, counted as the loot of one battle.
            var (gold, finds) = (All("Bank", "auto"), 3 * (worth.Long("scrollMulti") + worth.Long("itemMulti")));
            // Doubling adds as much as the banks produce anyway, so a day's advantage brings 24 *
            // 60 minutes of gold. Turned into gems, that may at most equal the price of the
            // advantage.
            Assert.InRange(Gems(24 * 60 * gold), 0, game.getPlayerItemV2SalePrice("DoubleGold"));
            Assert.InRange(Gems(24 * 60 * All("Factory", "auto")), 0, game.getPlayerItemV2SalePrice("DoubleMaterial"));
            // Full stamina divided by the cost of a battle gives the number of battles. Each
            // brings its finds and some minutes of bank production, and together they may not be
            // worth more gems than refilling that stamina costs.
            Assert.InRange(Gems(stamina / game.getPvPStaminaCost() * (finds + minutes * gold)), 0, game.calcTimeToGem(60_000L * stamina));

            // Multiplies the number of buildings of a type that the palace level allows by the
            // best value among the levels it has unlocked. A type without any unlocked level would
            // make Max throw.
            long All(string type, string field) => table.Long("Palace", "lv" + palace, "max" + type)
                * table[type].list.Where(row => row.Int("unlockPalaceLv") <= palace).Max(row => row.Long(field));
        }

        // Follows the points through the brotherhood: points to coins, coins to packages, packages
        // to gems. The cast keeps fractions of coins and packages, so rounding down can't hide a
        // small profit.
        double Gems(long points) => (double)points / worth.Long("donationPerCoin") / game.getShopItemBroPriceNr("brotherhood", "gemPkg") * gems.Long("amount");
    }

    [Theory]
    [InlineData("playerItemV2", "ReduceWWTS")] // sold only from VIP level 2 on
    [InlineData("item", "scroll")] // can't be delivered
    [InlineData("arena", "large")] // no room for all of it
    [InlineData("arena", "expensive")] // costs one coin more than the player has
    [InlineData("arena", "none")] // doesn't exist
    [InlineData("resource", "money5")] // resources aren't sold by this method, but by gemRequestBuyResource
    public void A_package_that_the_player_cant_have_costs_nothing(string category, string package)
    {
        // The whole database is compared, so a refusal may not leave behind a partial payment or
        // delivery either.
        var before = game.d.db.ToString();
        Assert.False(game.buyPackage(category, package));
        Assert.Equal(before, game.d.db.ToString());
    }

    [Fact]
    public void An_advantage_that_is_still_active_is_extended()
    {
        // Ten minutes are left and the package adds one, so both fields must end at Now + 660,000.
        // Counting from the present instead would give Now + 60,000 and cost the player his
        // remaining time.
        game.d.db["playerInfo"]["advancedBuff"].SetField("DoubleGold", Now + 600_000);
        Assert.True(game.buyPackage("playerItemV2", "DoubleGold"));
        Assert.Equal((Now + 660_000, Now + 660_000), (game["playerInfo.advancedBuff.DoubleGold"], game["playerInfo.money.doubleUntil"]));
    }

    [Fact]
    public void A_package_raises_the_palace_only_once()
    {
        // The package can't be bought while the palace is being upgraded, because the player has already paid for the upgrade.
        Assert.False(game.buyPackage("playerItemV2", "PalacePkgLv5"));
        // The refused purchase leaves the level, the end of the running upgrade and the gems
        // alone.
        Assert.Equal((3, 5, 100), (game["buildings.2.lv"], game["buildings.2.upgradeUntil"], game["playerInfo.gem"]));
        game.d.db["buildings"]["2"].SetField("upgrading", false);
        var package = game.d.db["gameSettings"]["itemControlV2"]["PalacePkgLv5"];
        package.SetField("palaceLv", 4);
        // The palace is at level 3, so a package that asks for level 4 is refused. With palaceLv
        // at 3 the same package is sold.
        Assert.False(game.buyPackage("playerItemV2", "PalacePkgLv5"));
        package.SetField("palaceLv", 3);
        Assert.True(game.buyPackage("playerItemV2", "PalacePkgLv5"));
        // The palace goes from 3 to 5 at once. Its level is stored in three places, which must
        // agree afterwards.
        Assert.Equal((5, 0, 5, 5), (game["buildings.2.lv"], game["buildings.2.upgradeUntil"], game["buildings.palaceLv"], game["playerInfo.palaceLv"]));
        // The first three values come from the lv5 row of the Palace table, and the gems are 100 -
        // 90 = 10.
        Assert.Equal((500, 9, 130, 10), (game["playerInfo.timeSand.maxPoints"], game["battles.maxAtkTimes"], game["playerInfo.prestige"], game["playerInfo.gem"]));
        // The daily limit for loot is that of the new level, but today's loot still counts.
        Assert.Equal((70, 900), (game["playerInfo.dailyResourceControl.moneyLoot"], game["playerInfo.dailyResourceControl.moneyLimit"]));
        // After the purchase only 10 gems were left. They are topped up so that the refusal can't
        // be due to the price of 90.
        game.d.db["playerInfo"].SetField("gem", 100);
        Assert.False(game.buyPackage("playerItemV2", "PalacePkgLv5"));
        // Raising the palace to the level it already has must not add the 130 points of expGained
        // again.
        game.directUpgardePalaceToLv(5);
        Assert.Equal((100, 130), (game["playerInfo.gem"], game["playerInfo.prestige"]));
    }
}
