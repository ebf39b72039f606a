/*
 * Feeds replies of the server to a synchronised game and checks what becomes of its tree. Reply
 * takes changes to the player, or through its parameter beside whole sections next to them, while
 * At and Number read the result and Link records what was sent and confirmed. Several tests
 * deliver the same reply repeatedly, because it must take effect just once. The game remembers
 * handled keys in ramSynckeys while it runs and in playerInfo.syncKeys as part of its saved data.
 * Expected numbers build on the starting state, such as 300 money and 30 cavalry.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class HeartbeatReplyTests : IDisposable
{
    /// <summary>
    /// The brotherhood's data has three tables, which an update may leave out, and the ordinary
    /// field "gone", which an update without it removes.
    /// </summary>
    private readonly SyncedGame game = new("b1", "{\"BrotherhoodLv\":1,\"Barrack\":2,\"Units\":3,\"gone\":1}");

    public void Dispose() => game.Dispose();

    /// <summary>
    /// The reply says 9 medals and 0 battles. The medals are taken over, but battleCount stays 3,
    /// because the client's count wins, and so do the marks of a running match and the lists of
    /// reports.
    /// </summary>
    [Fact]
    public void The_servers_record_of_battles_is_taken_over_except_for_fields_that_only_the_client_changes()
    {
        game.Reply("\"battles\":{\"gloryMedals\":9,\"battleCount\":0,\"aiBattleCount\":0}");
        Assert.Equal("{\"gloryMedals\":9,\"battleCount\":3,\"aiBattleCount\":0,\"matchBattling\":true,\"matchBattlingTime\":1,\"matchBattlingUntil\":2,\"attackReports\":[\"a\"],\"defenseReports\":[],\"aiNextAvaiable\":0}",
            game.At("battles").ToBSONObject().ToString());
        Assert.Equal(1, game.Saves);

        // With the signals cleared, a change deep inside the replaced record must still mark the
        // part "battles" as changed. Otherwise the new report would not be saved.
        XSONObject.resetAllWritable();
        game.At("battles.attackReports").Add("b");
        Assert.True(XSONObject.writeSignals["battlesWritable"]);
    }

    /// <summary>
    /// The first reply may still bring changes. The signals are cleared after it, so that those set
    /// at the end come from the second reply alone.
    /// </summary>
    [Fact]
    public void After_a_reply_without_changes_only_playerInfo_is_saved()
    {
        game.Reply();
        XSONObject.resetAllWritable();
        game.Reply();
        Assert.Equal(["playerInfo"], DatabasePart.All.Select(static part => part.Name).Where(static name => XSONObject.writeSignals[name + "Writable"]));
    }

    /// <summary>
    /// The reference is taken before the reply and must keep its reports, while the reports in the
    /// new tree must have the right path.
    /// </summary>
    [Fact]
    public void A_screen_that_reads_the_battles_while_a_reply_replaces_them_finds_all_reports()
    {
        var read = game.At("battles");
        game.Reply();
        Assert.Equal("a", read["attackReports"][0].str);
        Assert.Equal("$.battles.attackReports", game.At("battles.attackReports").path);
    }

    /// <summary>
    /// A row holds the update, the path to look at and the tree expected there. Friends' requests
    /// and gifts are merged: f1 and g1 keep the values that the device has, and just f2 and g2 are
    /// added. Of the language versions only the one named in the reply changes.
    /// </summary>
    [Theory]
    [InlineData("\"ubid\":\"b2\"", "interact.ubid", "\"b2\"")]
    [InlineData("\"interact\":1,\"invited\":4", "interact.invited", "4")]
    [InlineData("\"newFriendRequest\":true,\"friendRequests\":{\"f1\":\"new\",\"f2\":\"x\"}", "interact.friendRequests", "{\"f1\":\"old\",\"f2\":\"x\"}")]
    [InlineData("\"newFriendGift\":true,\"friendGifts\":{\"g1\":{\"n\":5},\"g2\":{\"n\":2}}", "interact.friendGifts", "{\"g1\":{\"n\":1},\"g2\":{\"n\":2}}")]
    [InlineData("\"newWorldWarSettings\":{\"worldWarVersion\":3}", "gameSettings.worldWarSettings", "{\"worldWarVersion\":3}")]
    [InlineData("\"DEVersion\":5", "playerInfo.lngVersions", "{\"ENVersion\":1,\"DEVersion\":5,\"FRVersion\":3}")]
    public void The_servers_changes_to_the_player_are_taken_over(string update, string path, string expected)
    {
        game.Reply(update);
        Assert.Equal(expected, game.At(path).ToBSONObject().ToString());
    }

    /// <summary>
    /// The heartbeat must send an empty tree for the brotherhood, since its versions mean nothing
    /// once the player has no brotherhood.
    /// </summary>
    [Fact]
    public void A_player_who_has_left_his_brotherhood_no_longer_asks_for_its_data()
    {
        game.Reply("\"ubid\":\"\"");
        game.Heartbeat();
        Assert.Equal("{}", game.Link.Sent[0]["brotherhoodData"].ToString());
    }

    /// <summary>An update of the brotherhood doesn't include its tables, such as "Units". The device keeps those that it has.</summary>
    [Theory]
    [InlineData("\"councilUpdate\":{\"c\":1}", "councils", "{\"c\":1}")]
    [InlineData("\"newGameSettings\":{\"version\":2,\"hotfix\":[]}", "gameSettings", "{\"version\":2,\"hotfix\":[]}")]
    [InlineData("\"brotherhoodUpdate\":{\"request\":\"failed\",\"brotherhood\":{\"n\":1}}", "brotherhood", "{\"BrotherhoodLv\":1,\"Barrack\":2,\"Units\":3,\"gone\":1}")]
    [InlineData("\"brotherhoodUpdate\":{\"request\":\"success\",\"brotherhood\":{\"n\":1}}", "brotherhood", "{\"n\":1,\"BrotherhoodLv\":1,\"Barrack\":2,\"Units\":3}")]
    [InlineData("\"newBrotherhoodData\":{\"BrotherhoodLv\":7},\"brotherhoodUpdate\":{\"request\":\"success\",\"brotherhood\":{\"applicants\":{\"a\":1}}}", "brotherhood", "{\"applicants\":{\"a\":1},\"BrotherhoodLv\":7}")]
    public void Whole_sections_are_replaced_but_not_by_a_failed_update(string section, string path, string expected)
    {
        // In the fourth row the update lacks the tables, so the three old ones are added to it,
        // and "gone" disappears. In the fifth row newBrotherhoodData brings a new set of tables,
        // so Barrack and Units vanish and the level becomes 7.
        game.Reply(beside: "," + section);
        Assert.Equal(expected, game.At(path).ToBSONObject().ToString());
        // The expected flags are derived from the row's own text: applicants raise the notice, and
        // a successful update asks the screen to refresh.
        Assert.Equal((section.Contains("applicants"), section.Contains("success")), (game.u.ctlNoticeSystem.newBroApplicant, game.u.ctlBroWantedUI.needUpdate));
    }

    /// <summary>
    /// The numbers are milliseconds. Exactly 10,000 ahead counts as an error, 9,999 doesn't, and
    /// neither does a clock that is 50 seconds behind. In all three cases the clock is set back to
    /// the server's time.
    /// </summary>
    [Theory]
    [InlineData(10_000, 1)]
    [InlineData(9_999, 0)]
    [InlineData(-50_000, 0)]
    public void A_wrong_clock_is_always_corrected_but_counts_as_an_error_only_if_it_is_at_least_ten_seconds_ahead(long ahead, int found)
    {
        game.d.serverTime = SyncedGame.Start + ahead;
        game.Reply();
        Assert.Equal((found, SyncedGame.Start), (game.sync.errorTimes, game.d.serverTime));
    }

    [Fact]
    public void A_device_with_old_data_logs_in_again_and_an_incomplete_reply_doesnt_stop_the_heartbeats()
    {
        // Switched off first, so that the check below proves that the callback has switched it on.
        game.sync.allowHeartbeat = false;
        game.sync.heartbeatCallbackThread(new BSONObject("{\"needResync\":1,\"request\":\"success\"}"));
        Assert.True(game is { needReLogin: true, initAsyncFinished: true, sync.allowHeartbeat: true });

        (game.sync.allowHeartbeat, game.finalHBRunning) = (false, true);
        // The reply announces changes to "interact" without bringing their fields, which raises an
        // exception in the middle of the work. It is shown and nothing is saved, but the
        // heartbeats must be allowed again, or the game would stop talking to the server.
        game.Reply("\"interact\":1");
        Assert.True(game is { Saves: 0, sync.allowHeartbeat: true, finalHBRunning: false, continueInit: false });
        Assert.Equal(["NullReferenceException"], game.Shown);
    }

    /// <summary>
    /// In the modes normal and target the loot is cut to what the player has: 3,000,000,000 becomes
    /// 300 and 20,000,000 becomes 16,777,217. The latter is the first whole number that a 32-bit
    /// float can't hold, so rounding would show. A war of brotherhoods takes no money but costs
    /// units, and the arena costs neither money nor cavalry and leaves the filed loot as it was.
    /// </summary>
    [Theory]
    [InlineData("normal", 0, 16_777_217, 0, 20, 0)]
    [InlineData("target", 0, 16_777_217, 0, 20, 0)]
    [InlineData("broWar", 300, 0, 0, 20, 10)]
    [InlineData("arena", 300, 0, 3_000_000_000, 50, 10)]
    public void Losses_in_a_defense_report_are_deducted_once_and_never_exceed_what_the_player_has(string mode, long moneyLeft, long materialFiled, long moneyFiled, long cavalryLost, long bro)
    {
        var report = "{\"urid\":\"r1\",\"handled\":false,\"mode\":\"" + mode + "\",\"oppLootMoney\":3000000000,\"oppLootMaterial\":20000000,\"oppLootCivRes\":0,\"defenderUnitsLost\":{\"cavalry\":20,\"navy\":5},\"defenderBroUnitsLost\":[10]}";
        // The second delivery has the same urid and still says that it isn't handled, so the game
        // has to recognise it by its id.
        for (var times = 0; times < 2; times++) game.Reply("\"newBattles\":[" + report + "]");

        Assert.Equal(moneyLeft, game.Number("playerInfo.money.curPoints"));
        // Of 30 cavalry 20 are lost, which leaves 10, except in the arena, where the column's
        // value isn't used.
        Assert.Equal(mode == "arena" ? 30 : 30 - cavalryLost, game.Number("units.cavalry.own"));
        Assert.Equal(0, game.Number("units.navy.own"));
        // The entry may be missing if no such units were lost, and that counts as 0.
        Assert.Equal(bro, game.At("units.broArmy.own")?.GetNumber() ?? new Value(0));
        var filed = Assert.Single(game.At("battles.defenseReports").list);
        Assert.True(filed["handled"].b && game.u.ctlNoticeSystem.newDefenseReport);
        if (mode is "normal" or "target") Assert.Equal((300, materialFiled), ((long)filed["oppLootMoney"].GetNumber(), (long)filed["oppLootMaterial"].GetNumber()));
        else Assert.Equal(moneyFiled, filed["oppLootMoney"].GetNumber());
    }

    /// <summary>
    /// The report r1 replaces the older copy with the same urid and is marked as handled. The
    /// report r2 comes already handled and isn't filed.
    /// </summary>
    [Fact]
    public void A_new_report_replaces_the_copy_that_came_with_a_login()
    {
        game.At("battles.defenseReports").Add(new BSONObject("{\"urid\":\"r1\",\"old\":true}").ToXSONObject());
        game.Reply("\"newBattles\":[{\"urid\":\"r1\",\"handled\":false,\"mode\":\"arena\"},{\"urid\":\"r2\",\"handled\":true,\"mode\":\"normal\"}]");
        Assert.Equal("[{\"urid\":\"r1\",\"handled\":true,\"mode\":\"arena\"}]", game.At("battles.defenseReports").ToBSONObject().ToString());
    }

    /// <summary>
    /// A message that arrives again is confirmed again, since the first confirmation may not have
    /// reached the server. Its reward isn't paid on arrival, so the money stays at 300.
    /// </summary>
    [Fact]
    public void Messages_are_filed_once_and_confirmed_each_time_they_arrive()
    {
        for (var times = 0; times < 2; times++) game.Reply("\"newMsg\":true,\"messages\":[{\"umid\":\"m1\",\"msgType\":\"x\",\"rewards\":{\"money\":9}}]");
        Assert.Single(game.At("interact.messages").list);
        Assert.Equal(["m1", "m1"], game.Link.Confirmed);
        Assert.Equal(300, game.Number("playerInfo.money.curPoints"));
        Assert.True(game.u.ctlNoticeSystem.newMsgReceieved);
    }

    /// <summary>
    /// A message with "hide" pays at once instead of being shown: 300 + 100 money and 100 + 5 gems.
    /// Three deliveries are confirmed, but the payment and its events occur once and no notice
    /// appears.
    /// </summary>
    [Fact]
    public void Hidden_rewards_are_paid_only_once_no_matter_how_often_they_arrive()
    {
        const string Reward = "\"newMsg\":true,\"messages\":[{\"umid\":\"m1\",\"hide\":1,\"rewards\":{\"money\":100,\"gem\":5},\"hotfix\":[{\"cmd\":\"dbHotfix\",\"key\":\"gameSettings.version\",\"value\":4}]}]";
        game.Reply(Reward);
        game.Reply(Reward);
        // The next two lines have the same effect as saving the key and restarting the game.
        game.At("playerInfo.syncKeys").SetField("m1", game.d.serverTime);
        // With the memory of the running game emptied, only the stored key can prevent a second
        // payment.
        game.ramSynckeys = BSONObject.obj;
        game.Reply(Reward);
        Assert.Equal((400, 105, 4), (game.Number("playerInfo.money.curPoints"), game.Number("playerInfo.gem"), game.Number("gameSettings.version")));
        Assert.Equal(3, game.Link.Confirmed.Count);
        Assert.Equal([("MsgRewardsMoney", 100L), ("MsgRewardsGem", 5L)], game.Events.Where(e => e.Category.StartsWith("Msg")));
        Assert.False(game.u.ctlNoticeSystem.newMsgReceieved);
    }

    [Fact]
    public void Amounts_spent_elsewhere_are_deducted_once_and_their_message_is_confirmed_after_the_deduction_is_saved()
    {
        const string Record = "\"newMsg\":true,\"messages\":[{\"umid\":\"m1\",\"hide\":1,\"syncKey\":\"k\",\"reduceData\":{\"resource\":{\"money\":200},\"usedStamina\":2,\"scroll\":{\"scroll2\":1},\"units\":{\"cavalry\":{\"own\":10}}}}]";
        game.Reply(Record);
        game.Reply(Record);
        // Taken once, 200 of 300 money leaves 100 and 10 of 30 cavalry leaves 20. The 2 points of
        // stamina are also added to those used.
        Assert.Equal((100, 7, 2, 1, 20), (game.Number("playerInfo.money.curPoints"), game.Number("playerInfo.pvpData.currentStamina"),
            game.Number("playerInfo.pvpData.usedStamina"), game.Number("scrolls.scroll2.lv1Count"), game.Number("units.cavalry.own")));
        // The key is so far only in memory. If the message were confirmed now and the game ended
        // before saving, the deduction would be lost.
        Assert.Empty(game.Link.Confirmed);

        // Moves the key from memory to the stored keys, as if the deduction had been saved. The
        // next delivery is then confirmed without a further deduction.
        game.At("playerInfo.syncKeys").SetField("k", game.d.serverTime);
        game.ramSynckeys.RemoveField("k");
        game.Reply(Record);
        Assert.Equal(["m1"], game.Link.Confirmed);
        Assert.Equal(100, game.Number("playerInfo.money.curPoints"));
        Assert.True(game.Heartbeat().HasField("units"));
    }

    /// <summary>
    /// A negative cost is a refund. It stops at the limit, so 900 + 300 becomes 1000, but a store
    /// that already holds 5000 keeps it. A price is taken in full even if the store falls below
    /// zero: 200 - 300 is -100.
    /// </summary>
    [Theory]
    [InlineData(5000, 300, 4700)]
    [InlineData(5000, -300, 5000)]
    [InlineData(900, -300, 1000)]
    [InlineData(200, 300, -100)]
    public void The_price_of_a_march_is_deducted_exactly_and_a_refund_fills_the_store_of_time_sand_only_up_to_its_limit(int held, int cost, int left)
    {
        game.At("playerInfo.timeSand").SetField("curPoints", held);
        game.handleSyncData(new BSONObject("{\"syncKey\":\"k\",\"reduceData\":{\"tsCost\":" + cost + "}}").ToXSONObject());
        Assert.Equal(left, game.Number("playerInfo.timeSand.curPoints"));
    }

    /// <summary>
    /// The unknown item must not prevent the deduction of the money, and the key is remembered all
    /// the same.
    /// </summary>
    [Fact]
    public void A_deduction_with_an_unknown_field_is_still_made_and_the_keys_of_deductions_are_kept_for_a_day()
    {
        game.handleSyncData(new BSONObject("{\"syncKey\":\"k\",\"reduceData\":{\"resource\":{\"money\":200},\"item\":{\"item9\":1}}}").ToXSONObject());
        Assert.Equal(100, game.Number("playerInfo.money.curPoints"));
        Assert.Equal(["k"], game.ramSynckeys.keys);

        // A day has 86,400,000 milliseconds. A key of exactly that age is removed, and one that is
        // a millisecond younger stays.
        game.At("playerInfo.syncKeys").SetField("old", SyncedGame.Start - 86_400_000);
        game.At("playerInfo.syncKeys").SetField("new", SyncedGame.Start - 86_399_999);
        game.trimSyncKeys();
        Assert.Equal(["new"], game.At("playerInfo.syncKeys").keys);
    }
}
