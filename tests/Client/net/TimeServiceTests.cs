using Quorvel.Client;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class TimeServiceTests : IDisposable
{
    private const long Hour = 3_600_000;

    private readonly SyncedGame game = new();
    private readonly TimeService time = new();

    public TimeServiceTests()
    {
        time.init(game);
        game.bm = new BuffManager();
        game.bm.init(game);
        game.d.db.SetField("Buildings", Tree("{\"Bank\":{\"lv1\":{\"auto\":7}},\"Factory\":{\"lv2\":{\"auto\":5}},\"Palace\":{\"lv1\":{\"auto\":1}},\"EvolutionLab\":{\"lv1\":{\"auto\":2}}}"));
        game.d.db.SetField("buildings", Tree("""
            {"buildingCount":6,"1":{"type":"Palace","lv":1},"2":{"type":"Bank","lv":1,"harvestTime":START,"harvestMoney":1000,"printing":true},
             "3":{"type":"Factory","lv":2},"4":{"type":"EvolutionLab","lv":1},"6":{"type":"Bank","lv":0}}
            """.Replace("START", SyncedGame.Start.ToString())));
        game.At("gameSettings").SetField("pvpControl", Tree("{\"staminaRecMin\":10}"));
    }

    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData(95 * Hour / 60, 300 + 95 * 7 + 1000, 16777217 + 95 * 5, 1000, 190)]
    [InlineData(0, 300 + 1000, 16777217, 5, 0)]
    [InlineData(-Hour, 300 + 1000, 16777217, 5, 0)]
    public void The_city_produces_while_the_player_is_away(long away, long money, long material, long timeSand, long civilizationRes)
    {
        game.At("playerInfo").SetField("lastServerTime", SyncedGame.Start - away);
        time.update();
        Assert.Equal(SyncedGame.Start - away, game.Number("playerInfo.lastServerTime"));

        time.updateOfflineIncome();
        Assert.Equal((money, material, timeSand, civilizationRes), (game.Number("playerInfo.money.curPoints"), game.Number("playerInfo.material.curPoints"),
            game.Number("playerInfo.timeSand.curPoints"), game.Number("playerInfo.civilizationRes.curPoints")));
        Assert.Equal((0, false), (game.Number("buildings.2.harvestTime"), game.At("buildings.2.printing").b));

        game.d.serverTime += Hour;
        time.update();
        Assert.Equal(SyncedGame.Start + Hour, game.Number("playerInfo.lastServerTime"));

        // The next log-in loads a new database. The time of the player's last visit must not change there before he has received his income.
        game.d.db = game.d.db.deepClone();
        game.d.serverTime += Hour;
        time.update();
        Assert.Equal(SyncedGame.Start + Hour, game.Number("playerInfo.lastServerTime"));
    }

    /// <summary>
    /// Here, the treasury's upgrade ends while the player is away. Money that his bank has
    /// printed waits in the bank until the treasury has space for it.
    /// </summary>
    [Fact]
    public void Printed_money_stays_in_the_bank_while_income_fills_the_enlarged_treasury()
    {
        game.At("Buildings").SetField("Treasury", Tree("{\"lv1\":{\"maxMoney\":500},\"lv2\":{\"maxMoney\":700}}"));
        game.At("buildings").SetField("5", Tree($"{{\"type\":\"Treasury\",\"lv\":1,\"upgrading\":true,\"upgradeUntil\":{SyncedGame.Start - Hour}}}"));
        game.At("playerInfo.money").SetField("maxPoints", 500);
        game.At("playerInfo").SetField("lastServerTime", SyncedGame.Start - 50 * Hour);
        time.updateOfflineIncome();
        Assert.Equal((700, 1000, true), (game.Number("playerInfo.money.curPoints"), game.Number("buildings.2.harvestMoney"), game.At("buildings.2.printing").b));

        game.At("buildings.5").SetField("upgrading", false);
        game.At("playerInfo.money").SetField("maxPoints", 1300);
        time.updateOfflineIncome();
        Assert.Equal((1300, 400), (game.Number("playerInfo.money.curPoints"), game.Number("buildings.2.harvestMoney")));
    }

    /// <summary>
    /// While a guest fills in the form for his account, neither a save nor a heartbeat may record him as
    /// present. The city's income for this time is credited when he returns.
    /// </summary>
    [Fact]
    public void A_city_loses_no_income_while_its_player_fills_in_the_account_form()
    {
        time.updateOfflineIncome();
        var material = game.Number("playerInfo.material.curPoints");
        time.pause();
        game.d.serverTime += 10 * Hour / 60;
        time.update();
        time.resume();
        time.resume();
        Assert.Equal((material + 10 * 5, SyncedGame.Start + 10 * Hour / 60), (game.Number("playerInfo.material.curPoints"), game.Number("playerInfo.lastServerTime")));
    }

    [Fact]
    public void A_part_of_a_minute_gives_its_share_of_income()
    {
        game.At("playerInfo").SetField("lastServerTime", SyncedGame.Start - 5 * Hour - 45_000);
        time.updateStartedMinute();
        Assert.Equal((300 + 5, 16777217 + 3, 5, 1), (game.Number("playerInfo.money.curPoints"), game.Number("playerInfo.material.curPoints"),
            game.Number("playerInfo.timeSand.curPoints"), game.Number("playerInfo.civilizationRes.curPoints")));
        Assert.Equal(SyncedGame.Start - 5 * Hour - 45_000, game.Number("playerInfo.lastServerTime"));
    }

    [Theory]
    [InlineData(60_000, 0)]
    [InlineData(8 * Hour, 480)]
    public void A_city_loses_no_income_if_the_machine_slept_with_the_game_open(long gap, long minutes)
    {
        game.t = time;
        time.updateOfflineIncome();
        var (money, material) = (game.Number("playerInfo.money.curPoints"), game.Number("playerInfo.material.curPoints"));
        // Here, the player first plays for an hour. Nothing is credited afterwards for this hour, because the buildings paid their income while the game was running.
        game.d.serverTime += Hour;
        for (var times = 0; times < 2; times++) game.Reply($"\"serverTime\":{SyncedGame.Start + Hour + gap}");
        Assert.Equal((money + minutes * 7, material + minutes * 5), (game.Number("playerInfo.money.curPoints"), game.Number("playerInfo.material.curPoints")));
        Assert.Equal(SyncedGame.Start + Hour + gap, game.d.serverTime);
    }

    /// <summary>The reply to a heartbeat arrives after the machine has slept, but it was written before.</summary>
    [Fact]
    public void An_old_reply_doesnt_tell_a_machine_that_wakes_up_the_time()
    {
        var now = SyncedGame.Start;
        game.clock = new MachineClock(() => now);
        game.t = time;
        time.updateOfflineIncome();
        game.sync.frameUpdate();
        game.sync.allowHeartbeat = false;
        now += Hour;
        game.sync.frameUpdate();
        game.Reply();
        Assert.True(game.sync.isWaking);
        game.Reply($"\"serverTime\":{now}");
        Assert.False(game.sync.isWaking);
    }

    private static XSONObject Tree(string text) => new BSONObject(text).ToXSONObject();
}
