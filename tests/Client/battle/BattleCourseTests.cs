/*
 * Plays a battle on the main display of a simulated client and compares the armies' bars and the
 * star marks with the battle's report. RunBattle puts a fought battle back under way, Advance
 * moves time on, and the properties Left and Stars read what is shown at that moment. Such a
 * battle lasts 10 seconds, so the seconds passed to Advance also tell how much of it is over.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>What the main display shows while a battle is under way.</summary>
[Collection(ClientTrees.Name)]
public sealed class BattleCourseTests : IDisposable
{
    /// <summary>
    /// Like the report of a running battle, it is unhandled and its timestamp lies in the future,
    /// so the mode has to tell the two apart.
    /// </summary>
    private const string Spies = """{"mode":"spyMarch","handled":false,"validTimestamp":99999999999999,"stars":0}""";

    private readonly TestClient client = TestClient.InCity();

    /// <summary>Heartbeats are off because they would set the game's clock back to the server's time.</summary>
    public BattleCourseTests() => client.Game.enableHeartbeat = false;

    public void Dispose() => client.Dispose();

    private XSONObject Battles => client.Game.d.db["battles"];
    private CtlBattleCourse Shown => client.Find("mainUI/battleCourse").Get<CtlBattleCourse>();
    private (float Own, float Enemy) Left => (Shown.ownArmy.left.Fill, Shown.enemyArmy.left.Fill);
    /// <summary>
    /// A star counts as won when the last child of its mark is active.
    /// </summary>
    private int Stars => Shown.starMarks.Children.Count(static mark => mark.Children[^1].Active);

    /// <summary>Shows a victory, a defeat and a campaign battle. A spy report is waiting, too, and must not be mistaken for the battle's report.</summary>
    [Theory]
    [InlineData(0, 3)]
    [InlineData(1, 0)]
    [InlineData(2, 2)]
    public void Both_armies_shrink_and_the_player_wins_stars_as_the_report_says(int battle, int stars)
    {
        var report = client.Game.RunBattle(0, battle);
        Battles["attackReports"].Add(new XSONObject(Spies));
        var (left, won) = ((Own: 1f, Enemy: 1f), new List<int>());
        for (client.Advance(0.1); client.Shows("mainUI/matchBattle"); client.Advance(0.1))
        {
            Assert.True(Left.Own <= left.Own && Left.Enemy <= left.Enemy, "An army has risen from the dead");
            left = Left;
            // Notes the number of stars only when it changes. An empty list yields 0 here, so a
            // defeat leaves the list empty, while a victory must give 1, 2, 3 without a gap.
            if (won.LastOrDefault() != Stars) won.Add(Stars);
        }
        Assert.Equal(Enumerable.Range(1, stars), won);
        // The loop has left the bars of the last frame before the end in this variable, hence the
        // small tolerance.
        Assert.Equal(1 - client.Game.getDestroyed(report) / 100f, left.Enemy, 0.001f);
        Assert.Equal(1 - report.Int("attackerLostPercentage") / 100f, left.Own, 0.001f);
        Assert.True(client.Shows("mainUI/notInBattle") && client.Shows("mainUI/shieldUI"));
    }

    [Theory]
    [InlineData("normal", "oppPlayerETANr")]
    [InlineData("campaign", "campaignETA")]
    public void The_player_reads_before_each_battle_how_long_it_will_last(string mode, string text)
    {
        Battles.SetField("battleCount", 1);
        client.Game.MeetOpponents();
        client.Game.Offer(mode);
        client.UI.setPopupUI(client.UI.battleUI, "");
        client.Advance(0.1);
        Assert.True(client.Shows("battleUI/" + text));
        client.Game.addAttackTarget(mode, client.UI.ctlBattleUI.oppID);
        client.Game.checkAttackTargets();
        Assert.StartsWith(Battles.Int("matchBattlingTime") / 1000 + " seconds", client.Text("battleUI/" + text));
    }

    /// <summary>Here, the connection is slow, so the report comes late. The battle still ends on time.</summary>
    [Fact]
    public void Nobody_falls_before_the_report_of_the_battle_has_arrived()
    {
        var report = client.Game.RunBattle(0, 0).deepClone();
        report.path = null;
        Battles.SetField("attackReports", new XSONObject("[" + Spies + "]"));
        client.Advance(6);
        Assert.Equal(((1, 1), 0), (Left, Stars));
        // This stamp lies 6 seconds after the battle's end, but the stars must keep to the battle:
        // 6 + 0.1 + 3.7 makes 9.8 of 10 seconds, when three stars are won and the battle is still
        // on display.
        report.SetField("validTimestamp", client.Game.d.serverTime + 10_000);
        Battles["attackReports"].Add(report);
        client.Advance(0.1);
        Assert.Equal(0, Stars);
        client.Advance(3.7);
        Assert.Equal((3, true), (Stars, client.Shows("mainUI/matchBattle")));
    }

    [Fact]
    public void A_name_that_is_too_long_is_shown_in_full_when_the_mouse_rests_on_it()
    {
        client.Game.RunBattle(0, 0);
        client.Advance(0.1);
        client.Hover("mainUI/enemyName");
        client.Advance(0.6);
        Assert.Equal("Maximilian von Rotenburg", client.Find("tips").GetInChildren<Text>().Value);
    }

    [Fact]
    public void A_clock_that_is_set_back_raises_nobody_from_the_dead()
    {
        client.Game.RunBattle(0.6f, 0);
        client.Advance(0.1);
        var before = (Left, Stars);
        // Takes the battle from 61 percent back to 31.
        client.Game.d.serverTime -= 3000;
        client.Advance(0.1);
        Assert.Equal(before, (Left, Stars));
    }

    [Fact]
    public void Showing_a_battle_allocates_no_memory()
    {
        client.Game.RunBattle(0.5f, 2);
        // Lets the display take up the battle first, so that the measured frame is an ordinary
        // one.
        client.Advance(0.2);
        Assert.Equal(0, Garbage.Of(Shown.OnFrame));
    }
}
