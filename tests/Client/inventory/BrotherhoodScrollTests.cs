/*
 * Checks the amounts that a brotherhood pays, gains and reports when it uses or sells scrolls. The
 * tests call GameState directly, without a client or a screen, on a small set of game data.
 * GameState changes the brotherhood's data and passes a report to its remote database, which is
 * replaced by Link, so a test can compare the new amounts with the text that was sent.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>How a brotherhood uses and sells its scrolls. Each use and each sale is reported to the server at once.</summary>
[Collection(ClientTrees.Name)]
public sealed class BrotherhoodScrollTests
{
    /// <summary>
    /// Keeps each report as text at the moment of the call, so later changes to the object can't
    /// alter what was recorded.
    /// </summary>
    private sealed class Link : RemoteDatabaseX
    {
        public readonly List<string> Sent = [];
        public override void brotherhoodActivateScroll(BSONObject par) => Sent.Add(par.ToString());
        public override void brotherhoodSellItem(BSONObject par) => Sent.Add(par.ToString());
    }

    private readonly Link link = new();
    /// <summary>
    /// The player's own items are at 0 while the brotherhood has 30 of each, so a use that took
    /// parts from the wrong stock would show.
    /// </summary>
    private readonly GameState game = new("""
        {"gameSettings":{"scrollSellRatio":30,"itemSellBase":10},"buildings":{"palaceLv":9},
         "Units":{"Archer":{"unitType":"lightInfantry","unitPhase":1}},
         "Scrolls":{"scroll18":{"scrollName":"Aim","unlockUnit":"Archer","part1":"Feather","part2":"Flint","money":100,"timeSand":10,"atkAccuracy":2},"scroll19":{"scrollName":"Luck","unlockUnit":"Archer"}},
         "CompoundScrolls":{"compoundScroll3":{"scrollName":"Speed","unlockUnit":"Archer","part1":"Feather","part2":"Flint","com1":"Aim","com2":"Luck","money":100,"timeSand":10,"atkSpeed":5}},
         "items":{"item1":{"itemName":"Feather","count":0},"item4":{"itemName":"Flint","count":0}},
         "brotherhood":{"money":10000,"timeSand":1000,"scrolls":{"scroll18":{"lv1Count":40,"power":11},"scroll19":{"lv1Count":5,"power":0}},"compoundScrolls":{"compoundScroll3":{"lv1Count":0,"power":0}},
          "items":{"item1":{"itemName":"Feather","count":30},"item4":{"itemName":"Flint","count":30}},
          "units":{"lightInfantry":{"unitPhase":1,"health":0,"atk":0,"atkSpeed":0,"atkAccuracy":7,"atkSplash":0,"atkCriticalOdd":0,"atkCriticalTimes":0,"miss":0,"armor":0,"morale":0,"rage":0,"united":0}}}}
        """);

    /// <summary>
    /// xUnit creates a new instance for each test, so each starts with these amounts and an empty
    /// list of reports.
    /// </summary>
    public BrotherhoodScrollTests() => game.r = link;

    [Fact]
    public void A_used_scroll_takes_resources_from_the_brotherhood_and_strengthens_its_soldiers_at_once()
    {
        Assert.True(game.useBroScroll("scroll18").Flag("res"));
        // One use takes 15 copies and 15 of each part: 40 - 15 = 25 and 30 - 15 = 15. Money falls
        // by 2000 and time sand by 200, the same amounts as in the report below.
        Assert.Equal((8000, 800, 25, 15, 15), (game["brotherhood.money"], game["brotherhood.timeSand"], game["brotherhood.scrolls.scroll18.lv1Count"], game["brotherhood.items.item1.count"], game["brotherhood.items.item4.count"]));
        Assert.Equal((14, 3, 11, 1), (game["brotherhood.scrolls.scroll18.power"], game["brotherhood.units.lightInfantry.power"], game["brotherhood.units.lightInfantry.atkAccuracy"], game["brotherhood.units.lightInfantry.star"]));
        // Compared as text, so the order of the fields matters too. The report holds the
        // increases, such as 4 for atkAccuracy, and not the new total of 7 + 4 = 11.
        Assert.Equal("""{"type":"scroll","scrollIndex":"scroll18","scrollNeed":15,"powerInc":3,"unitType":"lightInfantry","health":0,"atk":0,"atkSpeed":0,"atkAccuracy":4,"atkSplash":0"""
            + ""","atkCriticalOdd":0,"atkCriticalTimes":0,"miss":0,"armor":0,"morale":0,"rage":0,"united":0,"star":1,"timeSand":200,"money":2000,"itemPart1ID":"item1","itemPart1Nr":15,"itemPart2ID":"item4","itemPart2Nr":15}""",
            Assert.Single(link.Sent));

        Assert.True(game.useBroCompoundScroll("compoundScroll3").Flag("res"));
        // Five copies of each combined scroll are used: 25 - 5 = 20 and 5 - 5 = 0.
        Assert.Equal((20, 0, 2, 5), (game["brotherhood.scrolls.scroll18.lv1Count"], game["brotherhood.scrolls.scroll19.lv1Count"], game["brotherhood.compoundScrolls.compoundScroll3.power"], game["brotherhood.units.lightInfantry.atkSpeed"]));
        Assert.Contains("\"com1ID\":\"scroll18\",\"com2ID\":\"scroll19\",\"scrollNeed\":5", link.Sent[1]);

        // No copy of the scroll "Luck" is left.
        Assert.False(game.useBroCompoundScroll("compoundScroll3").Flag("res"));
        game.d.db["brotherhood"]["units"]["lightInfantry"].SetField("unitPhase", 0);
        Assert.False(game.useBroScroll("scroll18").Flag("res"));
        // Still two reports and 20 copies, so the two refused uses neither sent nor took anything.
        Assert.Equal((2, 20), (link.Sent.Count, game["brotherhood.scrolls.scroll18.lv1Count"]));
    }

    [Fact]
    public void The_palace_doesnt_change_the_prices_at_which_a_brotherhood_sells()
    {
        // Refused are more than the stock of 30, an amount of zero, and an unknown type of item.
        Assert.False(game.sellBroInventoryItem("item", "item1", 1, 31) || game.sellBroInventoryItem("item", "item1", 1, 0) || game.sellBroInventoryItem("recipe", "compoundScroll3", 1, 1));
        Assert.True(game.sellBroInventoryItem("item", "item1", 1, 30) && game.sellBroInventoryItem("scroll", "scroll18", 1, 2));
        // 30 items at 10 bring 300 and two scrolls at 30 bring 60, so 10,000 becomes 10,360
        // despite the palace at level 9.
        Assert.Equal((10_360, 0, 38), (game["brotherhood.money"], game["brotherhood.items.item1.count"], game["brotherhood.scrolls.scroll18.lv1Count"]));
        Assert.Equal("""{"itemType":"item","itemIndex":"item1","itemLv":1,"sellAmount":30,"sellMoney":300}""", link.Sent[0]);
    }
}
