/*
 * Calls the chest, item, loot and chat methods of a GameState directly, without windows or a
 * server. The constructor builds a new player's record, runs checkChestSlotUnlock once and empties
 * the list of told changes, so each test starts on a day that has already begun. Time stands still
 * unless a test assigns serverTime, and a due reset or finished chest takes effect only when the
 * matching check method is called.
 */
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>The day's chests, with the game's own tables and a new player's record.</summary>
public sealed class ChestTests
{
    /// <summary>
    /// In milliseconds. Day is 23 hours, the time from one daily reset to the next, so the tests
    /// can stop exactly one millisecond before it.
    /// </summary>
    private const long Now = 2_000_000, Day = 82_800_000;

    /// <summary>
    /// The tests rely on these numbers, for example 50 gems, two boosters and a chat reset that is
    /// due exactly at Now. Scroll 18 is the only candidate for scroll loot, so Goods needs to count
    /// no other scroll.
    /// </summary>
    private readonly GameState game = new("""
        {"playerInfo":{"gem":50,"vip":{"currentPoints":1},"items":{"box1":1,"box2":0,"allAtk1Day":2,"ShadowCard":1},"money":{"curPoints":0,"maxPoints":1000},"broCoin":3,"chatWorldSend":25,"nextFreeChatReset":2000000},
         "buildings":{"palaceLv":0,"barrackLv":0},"buff":{"allAtk1Day":0},"scrolls":{"scroll18":{"scrollStatus":0,"lv1Count":0}}}
        """) { random = new Random(1), scrollLootCache = new() { ["allCurrentCandidates"] = ["scroll18"] }, cityData = new XSONObject("""{"paris":{"st":2}}""") };

    private readonly ToldChanges told = new();

    public ChestTests()
    {
        (game.sync, game.d.serverTime) = (told, Now);
        game.d.db.SetField("gameSettings", GameSettings.All.ToXSONObject());
        game.d.db["playerInfo"].SetField("king", new PlayerDefaults(Now).Player["king"].ToXSONObject());
        game.d.db["playerInfo"].SetField("dailyTask", XSONObject.obj);
        game.ctlGemUsageUI = new CtlGemUsageUI();
        game.gemUsageUI = new SceneObject(new Stage(), "gemUsageUI") { Active = false };
        game.checkChestSlotUnlock();
        // Drops what the setup itself has told, because tests check what the told changes start
        // with.
        told.Clear();
    }

    private XSONObject king => game.d.db["playerInfo"]["king"];
    private XSONObject chests => king["chest"];

    private string Waiting() => string.Join(' ', chests["slotData"].list.Select(chest => chest["type"].str));

    /// <summary>The total number of the king's items and copies of scroll 18.</summary>
    private long Goods() => game["scrolls.scroll18.lv1Count"] + new[] { "policyItems", "equipmentItems" }.Sum(stock => king[stock].list.Sum(item => item.Long()));

    [Fact]
    public void Each_kind_of_battle_earns_one_chest_a_day()
    {
        // The special chest can't be earned before the match chest, the campaign chest and the world war chest.
        foreach (var type in new[] { "matchChest", "specialChest", "matchChest", "campaignChest", "specialChest", "dragon" }) game.addChest(type);
        // Of the six attempts, two succeed. The second match chest is refused because one came
        // today, both special chests because the world war chest is still missing, and "dragon"
        // because it is no kind of chest.
        Assert.Equal("matchChest campaignChest", Waiting());
        game.addChest("worldWarChest");
        Assert.Equal(["share", "special"], game.getChestAddConditions().list.Select(kind => kind["unlockType"].str));

        // No place is left for the special chest, but the player can still earn it today.
        game.addChest("specialChest");
        // All three places are taken. The refused chest must not set its flag, or it would be lost
        // for today although the player never received it.
        Assert.Equal((3, false), (game.getOccupiedChestCount(), chests.Flag("specialChestGot")));
        chests["slotData"].RemoveElement(0);
        game.addChest("specialChest");
        Assert.Equal("campaignChest worldWarChest specialChest", Waiting());
        Assert.Equal(15, chests["slotData"][2].Int("lastSeconds"));

        // The next day, each kind of chest can come again, and VIPs receive theirs.
        chests["slotData"].Clear();
        // The VIP level is cached, so the cache is set to -1 along with the new points to have the
        // level worked out again.
        game.d.db["playerInfo"]["vip"].SetField("currentPoints", 1_000_000);
        (game.cacheVIPLv, game.d.serverTime) = (-1, Now + Day - 1);
        // One millisecond before the reset nothing may happen. One millisecond later the three VIP
        // chests arrive.
        game.checkChestSlotUnlock();
        Assert.Equal("", Waiting());
        game.d.serverTime++;
        game.checkChestSlotUnlock();
        // The VIP level adds three places to the first three. All five kinds that can be earned
        // are open again: match, campaign, world war, share and special.
        Assert.Equal(("vipChest vipChest vipChest", 6, 5), (Waiting(), game.getChestUnlockCount(), game.getChestAddConditions().Count));
    }

    [Fact]
    public void VIP_chests_wait_for_a_free_place_until_those_of_the_next_day_replace_them()
    {
        // Here, the player's record comes from a client that doesn't have this field.
        chests.RemoveField("vipChestsDue");
        game.d.db["playerInfo"]["vip"].SetField("currentPoints", 1_000_000);
        game.cacheVIPLv = -1;
        game.checkChestSlotUnlock();
        foreach (var type in new[] { "campaignChest", "matchChest", "worldWarChest", "shareChest", "specialChest" }) game.addChest(type);
        game.d.serverTime = Now + Day;
        game.checkChestSlotUnlock();
        // Five earned chests leave one of six places free. One of the three VIP chests takes it,
        // and the other two are noted as due.
        Assert.Equal((6, 2), (game.getOccupiedChestCount(), chests.Int("vipChestsDue")));

        Empty();
        Assert.Equal("matchChest worldWarChest shareChest specialChest vipChest vipChest", Waiting());
        game.d.serverTime += Day;
        game.checkChestSlotUnlock();
        // Yesterday's remaining chest is replaced and not added: 3 are due, not 1 + 3.
        Assert.Equal(3, chests.Int("vipChestsDue"));
        for (var opened = 0; opened < 6; opened++) Empty();
        // Emptying the match chest lets one due chest in beside the two that wait, which makes
        // three, the most allowed. The next three turns empty the other earned chests and add
        // none. The last two each empty a VIP chest and let one in, so three remain and none is
        // due.
        Assert.Equal("vipChest vipChest vipChest", Waiting());

        void Empty()
        {
            // The type is changed first, so that the special chest is emptied like an ordinary one
            // and doesn't start a round of taps.
            chests["slotData"][0].Set(("type", "campaignChest"), ("canActivate", true));
            game.activateChest(0);
        }
    }

    /// <summary>An older city may be full of VIP chests, because they take longest and the player empties them last.</summary>
    [Fact]
    public void VIP_chests_take_no_more_places_than_the_VIP_level_gives()
    {
        game.d.db["playerInfo"]["vip"].SetField("currentPoints", 1_000_000);
        game.cacheVIPLv = -1;
        game.checkChestSlotUnlock();
        while (game.getOccupiedChestCount() < game.getChestUnlockCount()) game.addChest("vipChest");
        game.d.serverTime = Now + Day;
        game.checkChestSlotUnlock();
        List<int> left = [game.getOccupiedChestCount()];
        for (var emptied = 0; emptied < 5; emptied++)
        {
            chests["slotData"][0].SetField("canActivate", true);
            game.activateChest(0);
            left.Add(game.getOccupiedChestCount());
        }
        // Six VIP chests fill the city and three more are due. Nothing moves in while three or
        // more are left, so the count falls from 6 to 3. After that, each emptied chest is
        // replaced by a due one.
        Assert.Equal([6, 5, 4, 3, 3, 3], left);
    }

    /// <summary>
    /// A level that the player has reached is left out: palace level 7 removes the entries for 3
    /// and 6 but keeps 9. The VIP levels stay in both cases, because the palace doesn't affect
    /// them.
    /// </summary>
    [Theory]
    [InlineData(0, "palaceLv3 palaceLv6 palaceLv9 vipLv3 vipLv6 vipLv9")]
    [InlineData(7, "palaceLv9 vipLv3 vipLv6 vipLv9")]
    public void Locked_places_for_chests_say_which_level_opens_them(int palace, string levels)
    {
        game.d.db["buildings"].SetField("palaceLv", palace);
        Assert.Equal(levels, string.Join(' ', game.getChestSlotUnlockConditions().list.Select(level => level["unlockType"].str + level.Int(level["unlockType"].str))));
    }

    [Fact]
    public void A_chest_opens_when_its_time_is_over_and_can_be_emptied_once()
    {
        game.addChest("campaignChest");
        game.addChest("matchChest");
        game.prepareChest(1);
        // One chest opens at a time, so this call must change neither the chosen chest nor its end
        // time.
        game.prepareChest(0);
        var end = Now + 300_000;
        Assert.Equal((1, end), (chests.Int("openingChestID"), chests.Long("openingChestUntil")));
        game.d.serverTime = end - 1;
        game.checkChestOpenProcess();
        // With one millisecond left, the chest is not ready, and trying to empty it must give
        // nothing and leave the opening as it is.
        game.activateChest(1);
        Assert.Equal((true, 0, 1), (chests.Flag("openingChest"), Goods(), game.getChestOpenCountdown()));

        game.d.serverTime = end;
        game.checkChestOpenProcess();
        Assert.True(game.anyChestReadyToActivate() && !chests.Flag("openingChest"));
        // This method is for special chests only. On a ready match chest it must do nothing, or
        // activateChest below would find no chest to empty.
        game.activateSpecialChest(1);
        told.Clear();
        game.activateChest(1);
        Assert.Equal(("campaignChest", 10), (Waiting(), game.chestRewards.Count));
        Assert.StartsWith("KingData", told.ToString());
        var goods = Goods();
        Assert.True(goods > 0);
        // The campaign chest has moved to place 0, but it was never opened, so it gives nothing.
        game.activateChest(0);
        Assert.Equal(goods, Goods());
    }

    [Fact]
    public void Gems_open_a_chest_at_once_and_are_paid_only_once()
    {
        game.addChest("campaignChest");
        game.addChest("matchChest");
        game.prepareChest(1);
        game.gemRequestOpenChest("openChest", 1, "");
        var price = game.gemUsageInfo.Int("price");
        // The request only opens the window and sets the price. doGemUsage pays and empties the
        // chest, and its second call returns false, so 50 minus one price is left.
        Assert.True(game.gemUsageUI.Active && game.doGemUsage());
        Assert.False(game.doGemUsage());
        Assert.Equal(("campaignChest", 50 - price, false), (Waiting(), game["playerInfo.gem"], chests.Flag("openingChest")));
        Assert.Equal(2, game.Events.Count(told => told.Category == "gemOpenChest"));
    }

    [Fact]
    public void Each_tap_takes_one_reward_out_of_the_special_chest()
    {
        game.bm = new BuffManager { i = game };
        foreach (var resource in new[] { "material", "civilizationRes", "timeSand" }) game.d.db["playerInfo"].SetField(resource, new XSONObject("""{"curPoints":0,"maxPoints":1000}"""));
        game.d.db["buildings"].SetField("palaceLv", 1);
        chests["slotData"].Add(new XSONObject("""{"openTime":1,"type":"specialChest","canActivate":true}"""));
        game.activateChest(0);
        game.activateSpecialChest(0);
        Assert.Equal((150, ""), (game.specialChestRewards.Count, Waiting()));
        // The stores are empty here, so there is room for every kind of reward. 30 of the 150
        // carry a slotID and 50 an index.
        Assert.Equal((30, 50), (game.specialChestRewards.list.Count(thing => thing.HasField("slotID")), game.specialChestRewards.list.Count(thing => thing.HasField("index"))));
        (game.u.toastMsgFast, game.u.fastToastUI) = (new SilentToasts(), new SceneObject(new Stage(), "fastToastUI"));
        game.claimSpecialChestRewards();
        Assert.Equal(149, game.specialChestRewards.Count);
        game.resetSpecialChestRewards();
        // No rewards are left at this point. The call passes if it doesn't throw.
        game.claimSpecialChestRewards();
    }

    [Theory]
    [InlineData("allAtk1Day", "Buff PlayerItems")]
    [InlineData("box1", "scroll18")]
    [InlineData("box2", "")]
    [InlineData("ShadowCard", "")]
    public void Each_booster_or_box_works_only_once_and_other_items_are_not_used_up(string item, string tells)
    {
        var held = game.d.db["playerInfo"]["items"].Int(item);
        var usable = tells != "";
        // Tries once more than the player has items. With two boosters the results are true, true
        // and false; an item that can't be used gives false from the first try on.
        for (var use = 0; use <= held; use++) Assert.Equal(usable && use < held, game.usePlayerItem(item));
        Assert.Equal(usable ? 0 : held, game.d.db["playerInfo"]["items"].Int(item));
        Assert.StartsWith(tells, told.ToString());
        // The second booster begins when the first one ends.
        if (item == "allAtk1Day") Assert.Equal((Now + 2 * 86_400_000L, 20), (game["buff.allAtk1Day"], game.getUnitItemAtkBuff("navy")));
        else if (usable) Assert.Equal(10, game["scrolls.scroll18.lv1Count"]);
    }

    [Fact]
    public void A_city_can_be_looted_only_a_limited_number_of_times()
    {
        king["occupiedCitiesData"].SetField("paris", new XSONObject("""{"lootLeft":1,"countdown":0}"""));
        // The player holds no loot record for this city, so the call must give nothing. The ten
        // rewards checked below come from Paris alone.
        game.occupiedCityLoot("rome");
        game.occupiedCityLoot("paris");
        var goods = Goods();
        Assert.Equal((10, 10_000, 0), (game.wwRewards.Count, game.getOccupiedCityLootCountdown("paris"), game.getOccupiedCityLootLeft("paris")));
        game.occupiedCityLoot("paris");
        Assert.Equal(goods, Goods());
        king.RemoveField("occupiedCitiesData");
        // A record without this field counts as a player without loot left and must not cause an
        // error.
        Assert.Equal((0, 0), (game.getOccupiedCityLootLeft("paris"), king["occupiedCitiesData"].Count));
    }

    [Fact]
    public void Brotherhood_coins_never_go_below_zero_and_free_chat_messages_are_renewed_each_day()
    {
        // The gain also counts for daily task 9, whose entry doesn't exist yet because the setup
        // leaves dailyTask empty: 3 + 4 makes 7 coins, and the task stands at 4.
        game.incBroCoin(4);
        Assert.Equal((7, 4), (game["playerInfo.broCoin"], game["playerInfo.dailyTask.task9.current"]));
        game.decBroCoin(9);
        Assert.Equal(0, game["playerInfo.broCoin"]);

        // 25 messages were sent and 20 a day are free, so the count is -5 until checkChatReset
        // sees that the reset time has come.
        Assert.Equal(-5, game.getFreeWorldChatCount());
        game.checkChatReset();
        Assert.Equal((20, Now + Day), (game.getFreeWorldChatCount(), game["playerInfo.nextFreeChatReset"]));
    }

    /// <summary>
    /// Claiming a reward shows a message. This class swallows it, so the test needs no toast
    /// window.
    /// </summary>
    private sealed class SilentToasts : ToastMsgFast
    {
        public override void toast(string msg) { }
    }
}
