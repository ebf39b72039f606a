/*
 * Plays the casino and checks that stakes are taken once and prizes are paid once, even if the
 * game is killed in between. The constructor gives the player known amounts of gold and gems but
 * no free bets, and opens the casino. A bet takes its stake at once, but its prizes wait in "bet"
 * under "prizes" until the player presses OK or goes on to another bet or screen. Therefore the
 * tests take a snapshot with Belongings, copy the prizes while they wait, let them be paid, and
 * compare a second snapshot through AssertGained.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public sealed class CasinoPlayedTests : PlayedGame
{
    private const long Gold = 50_000, Gems = 500;

    public CasinoPlayedTests()
    {
        server.SetNextGift(game.d.uuid, 0);
        Grow(palace: 3, barrack: 3, soldiers: 10);
        game.buildScrollItemCacheThread();
        // Empty stores with a high limit have room for what the bets pay. AssertGained relies on
        // that, because a prize cut off at the limit would look like a missing one.
        foreach (var resource in new[] { "money", "material", "timeSand", "civilizationRes" }) player[resource].Set(("curPoints", 0), ("maxPoints", 1_000_000));
        player["money"].SetField("curPoints", Gold);
        player.SetField("gem", Gems);
        // This comes before the casino is opened, because with free bets left the window hides the
        // button for ten bets with gems, which a test clicks.
        player["vip"].Set(("vipBetLeft", 0), ("vipNextRefresh", game.d.serverTime + 50_000_000));
        client.UI.setPopupUI(client.UI.casinoUI, "");
        client.Advance(0.3);
    }

    private XSONObject bets => db["bet"];

    /// <summary>How much the player has of everything that the casino gives.</summary>
    private Dictionary<string, long> Belongings()
    {
        var all = new[] { "money", "material", "timeSand", "civilizationRes" }.ToDictionary(static name => name, Stock);
        all["gem"] = player.Long("gem");
        // Scrolls and items keep their counts in different fields. An entry without its field is
        // left out, so its id isn't compared.
        foreach (var (section, count) in new[] { ("scrolls", "lv1Count"), ("items", "count") })
            foreach (var id in db[section].keys.Where(id => db[section][id].HasField(count))) all[id] = db[section].Long(id, count);
        return all;
    }

    /// <summary>Asserts that the player has received the prizes. He may have a little more, because his city goes on producing.</summary>
    private static void AssertGained(XSONObject prizes, Dictionary<string, long> before, Dictionary<string, long> after)
    {
        foreach (var (name, had) in before)
        {
            // A scroll or item is matched by its index and counts as one, whatever its amount.
            // Other prizes are matched by type, and their amounts are added up: two prizes of
            // scroll7 give 2, but money prizes of 500 and 700 give 1200.
            var won = prizes.list.Where(prize => (prize.Text("type") is "scroll" or "item" ? prize.Text("index") : prize.Text("type")) == name).Sum(static prize => prize.Text("type") is "scroll" or "item" ? 1 : prize.Long("amount"));
            // Only the four resources may grow by themselves; gems, scrolls and items must match
            // exactly. If the player had 14,000 money and won 4000, anything from 18,000 to 21,000
            // passes.
            var income = name is "money" or "material" or "timeSand" or "civilizationRes" ? 3000 : 0;
            Assert.True(after[name] - had - won is var more && more >= 0 && more <= income, $"{name}: had {had}, won {won}, has {after[name]}");
        }
    }

    /// <summary>
    /// Ten bets cost less than ten single ones but count in full: goldTenTimes costs 36,000, while
    /// inputSum grows by 10 * 4000 = 40,000. With gems, 2 count as 405 and 18 as 4050.
    /// </summary>
    [Theory]
    [InlineData("goldOnce", 4000, 0, 1, 4000)]
    [InlineData("goldTenTimes", 36_000, 0, 10, 4000)]
    [InlineData("gemOnce", 0, 2, 1, 405)]
    [InlineData("gemTenTimes", 0, 18, 10, 405)]
    public void A_bet_costs_what_its_button_says_and_pays_its_prizes_once(string bet, int gold, int gems, int count, int worth)
    {
        var (button, pool, task) = (client.Find($"casinoUI/{bet}Btn"), gold > 0 ? "goldBet" : "gemBet", gold > 0 ? "task16" : "task17");
        Assert.Equal((gold + gems).ToString(), client.Text($"casinoUI/{bet}Price"));
        var before = Belongings();
        client.Click($"casinoUI/{bet}Btn");
        var prizes = bets["prizes"].deepClone();
        Assert.Equal((count, (long)count * worth, 1), (prizes.Count, bets.Long(pool, "inputSum"), player.Int("dailyTask", task, "current")));
        Assert.InRange(Stock("money"), before["money"] - gold, before["money"] - gold + 200);
        Assert.Equal(before["gem"] - gems, player.Long("gem"));
        (before["money"], before["gem"]) = (before["money"] - gold, before["gem"] - gems);

        // The first press closes the window. A quick second one must not place a bet in the casino behind it.
        client.Advance(1.5);
        // The position is kept because the window is gone after the first click, and the second
        // has to land on the same spot.
        var ok = client.Find(count == 1 ? "oneRewardUI/okButton" : "tenRewardsUI/okButton").ScreenPoint();
        client.Click(ok);
        client.Click(ok);
        Assert.Equal((false, false), (bets.HasField("prizes"), client.Shows("oneRewardUI") || client.Shows("tenRewardsUI")));
        AssertGained(prizes, before, Belongings());
        Assert.Equal((long)count * worth, bets.Long(pool, "inputSum"));

        // This is one short of the price, such as 3999 gold for goldOnce. The bet is then called
        // directly, so the method itself must refuse by returning null and leaving "bet"
        // unchanged.
        player["money"].SetField("curPoints", gold - 1);
        player.SetField("gem", gems - 1);
        var poor = bets.ToString();
        Assert.Null(bet switch { "goldOnce" => button.Get<BtnBet>().goldBetOnce(), "goldTenTimes" => button.Get<BtnBet>().goldBetTenTimes(), "gemOnce" => button.Get<BtnBet>().gemBetOnce(), _ => button.Get<BtnBet>().gemBetTenTimes() });
        Assert.Equal(poor, bets.ToString());
    }

    /// <summary>
    /// The game is killed right after the bet or three seconds later, before the player presses "OK". He then continues on the same device or on another.
    /// </summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(0, 1)]
    [InlineData(3, 1)]
    public void Prizes_wait_for_the_player_and_are_paid_once(double seconds, int device)
    {
        Upload();
        var before = Belongings();
        client.Click("casinoUI/goldTenTimesBtn");
        var prizes = bets["prizes"].deepClone();
        before["money"] -= 36_000;
        game.d.writeChanges();
        // The kill must not catch the bet while it is still waiting in the queue of commands.
        client.Until(() => game.r.cmds.Count == 0, 10);
        if (seconds > 0) client.Advance(seconds);
        KillAndStart(device: device);
        Assert.True(client.Shows("rewardUI"));
        client.Click("rewardUI/okButton");
        AssertGained(prizes, before, Belongings());
        Upload();
        // The prizes have been paid and uploaded by now, so the device that wasn't used last must
        // neither show them nor pay them again.
        KillAndStart(device: 1 - device);
        Assert.False(client.Shows("rewardUI"));
        AssertGained(prizes, before, Belongings());
    }

    /// <summary>The player bets gold that he has just earned. The game is killed before or after it uploads the sale.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_next_device_knows_of_a_bet_only_if_it_knows_how_the_stake_was_earned(bool isUploaded)
    {
        player["money"].SetField("curPoints", 0);
        db["scrolls"]["scroll34"].SetField("lv1Count", 10);
        Upload();
        // If nothing is uploaded after the sale, the next device has to show this state: the
        // scrolls unsold, no gold spent and no prizes.
        var (before, prizes) = (Belongings(), XSONObject.arr);
        Assert.True(game.sellInventoryItem("scroll", "scroll34", 1, 10));
        client.Click("casinoUI/goldOnceBtn");
        Assert.True(bets.HasField("prizes"));
        client.Until(() => game.r.cmds.Count == 0, 10);
        if (isUploaded)
        {
            (before, prizes) = (Belongings(), bets["prizes"].deepClone());
            Upload();
        }
        KillAndStart(device: 1);
        Assert.Equal(isUploaded, client.Shows("rewardUI"));
        AssertGained(prizes, before, Belongings());
    }

    [Fact]
    public void After_a_restart_only_prizes_that_fit_in_the_stores_are_shown()
    {
        player["material"].SetField("curPoints", player["material"].Long("maxPoints"));
        bets.SetField("prizes", new XSONObject("""[{"type":"material","amount":500},{"type":"gem","amount":3}]"""));
        Upload();
        KillAndStart(device: 0);
        Assert.True(client.Shows("rewardUI"));
        // The full store has no room for the 500 material, so that prize is left out.
        Assert.Equal("gem", Assert.Single(game.casinoRewards.list).Text("type"));
    }

    [Fact]
    public void A_player_who_opens_another_screen_or_bets_again_still_gets_his_prizes()
    {
        var before = Belongings();
        client.Click("casinoUI/gemOnceBtn");
        var prizes = bets["prizes"].deepClone();
        client.Advance(1);
        client.Click("oneRewardUI/closeButton");
        client.Click("casinoUI/gemOnceBtn");
        client.Advance(1);
        Assert.False(client.Shows("oneRewardUI/rewardNr"), "The prize is shown while the wheel still turns");
        foreach (var prize in bets["prizes"].list.ToArray()) prizes.Add(prize.deepClone());
        // The second bet's prizes are still waiting when this third bet is made. The call returns
        // the third bet's prizes, and opening the inventory must pay those as well.
        foreach (var prize in client.Find("casinoUI/gemOnceBtn").Get<BtnBet>().gemBetOnce().list.ToArray()) prizes.Add(prize.deepClone());
        client.UI.setPopupUI(client.UI.inventoryUI, "");
        before["gem"] -= 6;
        AssertGained(prizes, before, Belongings());
        client.UI.setPopupUI(client.UI.casinoUI, "");
        client.Advance(0.3);
        Assert.False(client.Shows("oneRewardUI"));
    }

    [Fact]
    public void Free_bets_replace_the_button_for_ten_bets_with_gems_and_dont_affect_later_bets()
    {
        player["vip"].SetField("vipBetLeft", 2);
        client.UI.unsetPopupUI();
        client.UI.setPopupUI(client.UI.casinoUI, "");
        client.Advance(0.3);
        // No prizes are waiting at this point, so the comparison at the end also fails if a free
        // bet leaves some behind.
        var (pools, gems) = (bets.ToString(), player.Long("gem"));
        for (var left = 2; left > 0; left--)
        {
            Assert.Equal((false, "Free bets: " + left), (client.Shows("casinoUI/gemTenTimesBtn"), client.Text("casinoUI/vipBetTitle")));
            client.Click("casinoUI/vipBetBtn");
            Assert.Equal((10, left - 1), (bets["prizes"].Count, game.getVIPBetLeft()));
            client.Advance(1);
            client.Press(Key.Escape);
        }
        Assert.Equal((pools, gems, true, false), (bets.ToString(), player.Long("gem"), client.Shows("casinoUI/gemTenTimesBtn"), client.Shows("casinoUI/vipBetBtn")));
        Assert.Null(client.Find("casinoUI/vipBetBtn").Get<BtnBet>().vipBet());
    }

    [Fact]
    public void When_the_wheel_has_stopped_the_player_sees_how_much_doesnt_fit_in_his_stores()
    {
        // There is room for 1000 more, so 4,999,999,000 of the prize are lost. The test checks
        // only the start of that number, because production may fill some of the room.
        player["material"].SetField("curPoints", 999_000);
        bets.SetField("prizes", new XSONObject("""[{"type":"material","amount":5000000000}]"""));
        client.UI.casinoUI.Get<CtlCasinoUI>().popupOneRewardUI();
        client.Advance(1);
        Assert.False(client.Shows("oneRewardUI/lost"));
        client.Advance(1);
        Assert.True(client.Shows("oneRewardUI/lost"));
        client.Advance(1);
        Assert.Equal("5,000,000,000", client.Text("oneRewardUI/rewardNr"));
        var pointedAt = client.Find("oneRewardUI/wheel").Children.Select(static sort => sort.Children[0]).MaxBy(static sign => sign.ScreenPoint().Y);
        Assert.Equal("IconMaterial", pointedAt.Get<Image>().SpriteName);
        Assert.StartsWith("4,999,99", client.Text("oneRewardUI/lostMaterial/number"));
        client.Click("oneRewardUI/okButton");
        Assert.Equal(1_000_000, Stock("material"));
    }

    /// <summary>The stakes and winnings here are larger than those of any real player, so that 32-bit numbers would overflow.</summary>
    [Fact]
    public void A_prize_is_never_negative_even_if_the_house_is_far_behind()
    {
        bets["goldBet"].Set(("inputSum", 5_000_000_000), ("outputSum", 900_000_000_000));
        // Each bet now counts 3 billion. Ten of them raise inputSum from 5 to 35 billion but cost
        // only nine stakes, 27 billion, so 3 of the 30 billion remain. The check rounds down to
        // whole billions to ignore production.
        db["gameSettings"]["betControl"]["goldControl"].SetField("1", 3_000_000_000);
        player["money"].Set(("curPoints", 30_000_000_000), ("maxPoints", 90_000_000_000));
        foreach (var prize in client.Find("casinoUI/goldTenTimesBtn").Get<BtnBet>().goldBetTenTimes().list) Assert.InRange(prize.Long("amount"), 0, 1);
        Assert.Equal((35_000_000_000, 3_000_000_000), (bets.Long("goldBet", "inputSum"), Stock("money") / 1_000_000_000 * 1_000_000_000));

        bets["goldBet"].Set(("inputSum", 0), ("outputSum", 0));
        db["gameSettings"]["betControl"].SetField("goldTsThres", 0);
        // The refresh lies ahead, so that the count isn't started anew. A value of 68,000 then
        // becomes 2000 timeSand, which raises timeSandLoot from 150,000 to 152,000.
        player["dailyResourceControl"].Set(("timeSandLoot", 150_000), ("nextRefresh", game.d.serverTime + 50_000_000));
        player["money"].SetField("curPoints", 30_000_000_000);
        var sand = client.Find("casinoUI/goldOnceBtn").Get<BtnBet>().getRewardResource(68_000, isGem: false);
        Assert.Equal(("timeSand", 2000, 152_000), (sand.Text("type"), sand.Long("amount"), player.Long("dailyResourceControl", "timeSandLoot")));
    }
}
