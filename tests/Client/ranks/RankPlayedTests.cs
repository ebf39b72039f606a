/*
 * Plays the ranking screen through clicks against a server, and checks what the player sees as
 * well as the data behind it. The tests cover the daily reward chest, the newer rankings that
 * arrive after the screen is first opened, and the half-minute refresh. Time passes only as the
 * tests advance it, so the order of clicks, waits and clock changes is part of what they check.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>With the mouse, a player opens the rankings and the chest that contains the reward for his honor rank.</summary>
public sealed class RankPlayedTests : PlayedGame
{
    private CtlRankUI screen => client.UI.ctlRankUI;

    [Fact]
    public void The_chest_of_honor_can_be_opened_once_a_day_and_holds_the_gems_for_the_players_place_in_the_ranking()
    {
        player.SetField("tutorialFinished", true);
        client.UI.finishTutorial();
        Grow(palace: 2, barrack: 1, soldiers: 1);
        // Honor is changed only on the server, so the client can learn of it only from what the
        // server sends.
        server.World.Do(() => server.World.Players.Find(game.d.uuid).Honor = 1_000_000);
        server.Now += 61_000;
        Assert.True(Marked());
        client.Click("mainUI/btnRank/(Button)");
        client.Until(() => screen.playerItemList is [{ Object.Active: true, row.Style: "rowReady" }, ..], 40);
        // The gems are read before the chest is opened, as the base for both later comparisons.
        var (first, gems) = (screen.playerItemList[0], player.Long("gem"));
        Assert.Equal((game.d.username, "1", "1000000", "56"), (first.PlayerName.Value, first.Rank.Value, first.Honor.Value, first.GemNr.Value));
        Assert.Equal($"{game.lng.getText("Honor")} {game.lng.getText("Rank")} 1", client.Text("rankUI/honorRankTitle"));
        Assert.Equal(50, screen.playerItemList.Count(row => row.Object.Active));

        client.Click("rankUI/honorChest");
        client.Click("rewardUI/okTitle");
        Assert.Equal(gems + 56, player.Long("gem"));
        // The second click comes while the countdown runs and must not pay the 56 gems again.
        client.Click("rankUI/honorChest");
        client.Advance(0.5);
        // The last digit is cut off, so any time from 23:59:50 to 23:59:59 passes and the exact
        // second doesn't matter.
        Assert.Equal((gems + 56, "23:59:5"), (player.Long("gem"), client.Text("rankUI/honorChestCountdown")[..7]));
        Assert.False(Marked());

        // After a restart the gems must still be there and the chest must still be closed, so
        // neither may live only in the running client.
        KillAndStart();
        Assert.Equal((gems + 56, false), (player.Long("gem"), game.isHonorRewardsReady()));
        Return(after: 24 * 3_600_000, device: 1);
        Assert.True(Marked());

        bool Marked()
        {
            // The client gets a second to update the mark before it is read, so each call also
            // moves time on.
            client.Advance(1);
            return client.Find("mainUI/btnRank/(Button)").Child("waitingMark") is { ActiveInScene: true };
        }
    }

    [Fact]
    public void A_player_who_opens_the_rankings_for_the_first_time_soon_sees_newer_ones_than_those_from_his_log_in()
    {
        // Without this wait, first could be null, and the arrival of the log-in rankings would
        // satisfy the wait below.
        client.Until(() => game.rankData is not null, 20);
        var first = game.rankData;
        client.Click("mainUI/btnRank/(Button)");
        client.Until(() => game.rankData != first, 5);
    }

    [Fact]
    public void While_the_rankings_are_shown_they_are_requested_every_half_minute_and_allocate_no_memory_in_between()
    {
        // The chest's next opening lies over 11 hours ahead, so its countdown is running when
        // allocations are measured at the end.
        player.SetField("honorNextReward", game.d.serverTime + 40_000_000);
        client.Click("mainUI/btnRank/(Button)");
        // No command may be left in the queue, or a late reply could replace the rankings that are
        // held for comparison.
        client.Until(() => !screen.needUpdate && screen.playerItemList.Count > 0 && game.r.cmds.Count == 0, 20);
        var held = game.rankData;
        CloseScreen();
        client.Advance(10);
        client.Click("mainUI/btnRank/(Button)");
        client.Advance(10);
        // Closing and reopening the screen within the half minute must not fetch new rankings. The
        // wait below adds up to 25 seconds to the 10 just passed, enough to reach the next
        // request.
        Assert.Same(held, game.rankData);
        client.Until(() => game.rankData != held, 25);

        // A missing list must leave its old rows on screen, while a shorter one must hide the
        // surplus rows. The one player here has no brotherhood, so that label must be hidden too.
        game.rankData.RemoveField("brotherhoodRank");
        game.rankData.SetField("playerRank", new BSONObject("""[{"rank":1,"nation":"FR","username":"a","gloryMedals":7}]"""));
        screen.needUpdate = true;
        client.Advance(0.1);
        Assert.Equal((1, false), (screen.playerItemList.Count(row => row.Object.Active), screen.playerItemList[0].BroName.Object.Active));
        Assert.Contains(screen.brotherhoodItemList, row => row.Object.Active);
        // The refill was handled during the advance above, so this measures an ordinary frame.
        Assert.Equal(0, Garbage.Of(screen.OnFrame));
    }
}
