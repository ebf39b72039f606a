/*
 * Checks what the player sees of winnings: counters that lag behind the real amounts, goods that
 * fly to them, and the announcement of a battle's end. A test changes the game's data, advances
 * the client by fractions of a second and compares the stored amount with the text that Drawn
 * reads from the screen. The last two tests fight battles first and then reopen a finished report
 * to have it announced again. xUnit creates a new instance for each test case, so each has its own
 * client, which Dispose ends.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class WinningsTests : IDisposable
{
    private readonly TestClient client = TestClient.InCity();

    public void Dispose() => client.Dispose();

    /// <summary>
    /// Text.Instead, if set, is drawn in place of Value. A counter that lags behind has the new
    /// amount in Value and the old one in Instead.
    /// </summary>
    private string Drawn(string counter) => client.Find("mainUI/" + counter).Get<Text>() is var text ? text.Instead ?? text.Value : null;

    [Fact]
    public void A_counter_gets_the_new_amount_at_once_but_doesnt_show_it_until_the_goods_arrive()
    {
        // The store must hold the sum: 20,000 + 40,000 = 60,000 is below 90,000.
        client.Game.d.db["playerInfo"]["money"].SetField("maxPoints", 90_000);
        client.Game.d.db["playerInfo"]["money"].SetField("curPoints", 20_000);
        client.Advance(2);
        Assert.Equal("20,000", Drawn("moneyNumber"));
        client.Game.incMoney(40_000);
        client.UI.flyGoods(client.UI.battleButton, "money", "scroll");
        client.Advance(0.5);
        Assert.Equal(("60,000", "20,000", true), (client.Text("mainUI/moneyNumber"), Drawn("moneyNumber"), client.UI.flyingGoods.Any));
        client.Advance(0.9);
        // After 1.4 s the counter is on its way, so both ends are excluded. The commas must go
        // before int.Parse can read the number.
        Assert.InRange(int.Parse(Drawn("moneyNumber").Replace(",", "")), 20_001, 59_999);
        client.Advance(1);
        Assert.Equal(("60,000", false), (Drawn("moneyNumber"), client.UI.flyingGoods.Any));

        client.Game.decMoney(50_000);
        client.Advance(0.1);
        // Spending isn't animated: 60,000 - 50,000 is drawn after 0.1 s.
        Assert.Equal("10,000", Drawn("moneyNumber"));
    }

    [Fact]
    public void The_citys_income_never_flies_across_an_open_window()
    {
        var palace = client.UI.buildingUIRoot.Children.First(item => item.Get<Building>() is not null);
        client.UI.setPopupUI(client.UI.casinoUI, "");
        client.UI.flyGoods(palace, "money");
        Assert.False(client.UI.flyingGoods.Any);
        client.UI.unsetPopupUI();
        // The same call as before, so the closed window is the only difference.
        client.UI.flyGoods(palace, "money");
        Assert.True(client.UI.flyingGoods.Any);
    }

    [Fact]
    public void Counters_dont_count_up_until_the_list_of_rewards_is_closed()
    {
        client.Game.incGem(30);
        client.Game.dailyRewards = new XSONObject("""[{"type":"gem","amount":30},{"type":"arenaCoin","amount":5}]""");
        // No frame runs between the gain and this reading. Three seconds with the list open
        // mustn't change the text.
        var before = Drawn("gemNumber");
        client.UI.showRewards("Daily");
        client.Advance(3);
        Assert.Equal(before, Drawn("gemNumber"));
        client.Click("rewardUI/okButton");
        client.Advance(3);
        Assert.Equal(client.UI.getCurrentGem(), Drawn("gemNumber"));
    }

    [Fact]
    public void The_honor_counter_doesnt_reveal_how_a_battle_will_end()
    {
        client.Advance(1);
        var before = Drawn("gloryMedals");
        // The end time is set before the flag, so the battle is never seen running without one.
        Set("matchBattlingUntil", client.Game.d.serverTime + 5000);
        Set("matchBattling", true);
        client.Advance(0.2);
        Set("gloryMedals", 30);
        client.Advance(0.2);
        // The 30 medals are already stored, but the counter must still draw 0 while the battle
        // runs.
        Assert.Equal(("0", "0"), (before, Drawn("gloryMedals")));

        Set("matchBattling", false);
        client.Advance(1.2);
        Set("gloryMedals", 30);
        client.Advance(0.2);
        Assert.Equal("30", Drawn("gloryMedals"));

        void Set(string field, Row.Cell value) => client.Game.d.db["battles"].Set((field, value));
    }

    [Fact]
    public void Loot_that_doesnt_fit_into_the_stores_is_reported()
    {
        client.Game.FightBattles();
        // Drops the toasts of the battles just fought and lets the current one pass, so that the
        // text checked below belongs to the chosen report.
        client.UI.toastMsg.toastQueue.Clear();
        client.Advance(3);
        var money = client.Game.d.db["playerInfo"]["money"];
        money.SetField("curPoints", money.Long("maxPoints"));
        var report = client.Game.getAllAttackReports().list.First(report => report.Int("stars") == 3);
        // Clearing `handled` makes the client report this battle again. The store was filled just
        // before, so none of the 500 fits.
        report.Set(("handled", false), ("oppLootMoneyWithReward", 500));
        client.Advance(0.4);
        Assert.Contains("\nNo room for more: Gold", client.Text("toaster/toasterText"));
    }

    [Theory]
    [InlineData(3, true)]
    [InlineData(0, false)]
    public void The_end_of_a_battle_is_announced_and_a_press_opens_its_report(int stars, bool light)
    {
        client.Game.FightBattles();
        client.UI.toastMsg.toastQueue.Clear();
        client.Advance(3);
        var report = client.Game.getAllAttackReports().list.First(report => report.Int("stars") == stars);
        report.SetField("handled", false);
        client.Advance(0.4);
        // The moment appears after a victory and a defeat alike, but the rays only after a
        // victory.
        Assert.Equal((true, light), (client.Shows("moment"), client.Shows("moment/momentRays")));
        client.Click("toaster/toasterBack");
        client.Advance(0.2);
        Assert.Equal((true, false, false), (client.Shows("attackReportUI/won" + stars), client.Shows("moment"), client.Shows("toaster")));
        client.Advance(2);
        // The stars land one after another, hence the two seconds. With 3 stars three children are
        // active, with 0 none.
        Assert.Equal(stars, client.Find($"attackReportUI/won{stars}/landing{stars}").Children.Count(star => star.Active));
        client.Click("attackReportUI/closeButton");
        client.Advance(0.1);
        // The report was opened from the toast, so closing it mustn't lead to the mail screen.
        Assert.False(client.Shows("messageUI"));

        client.Click("mainUI/notInBattle");
        client.Advance(0.1);
        Assert.True(client.Shows("attackReportUI"));
    }
}
