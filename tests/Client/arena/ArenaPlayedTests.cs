/*
 * Plays through the arena's screens and compares what they show with the player's data. Each test
 * calls Grow for soldiers and then Open, which clicks its way from the main screen to the arena.
 * The opponents arrive later, so the tests wait for arenaMatchData before they use it.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Plays in the arena with the mouse: a victory, a better place, and the reward for it.</summary>
public sealed class ArenaPlayedTests : PlayedGame
{
    private XSONObject arena => player["arena"];

    private void Open()
    {
        client.ExpectOpen("arena");
        client.Click("mainUI/battleButtonInner");
        // This click only closes the guide's hint.
        client.Click("battleEntranceUI/title");
        client.Click("battleEntranceUI/arenaTile");
    }

    [Fact]
    public void A_victory_earns_a_better_place_and_the_place_earns_a_reward()
    {
        player["timeSand"].Set(("maxPoints", 50_000), ("curPoints", 40_000));
        Grow(palace: 3, barrack: 6, soldiers: 3000);

        Open();
        client.Until(() => game.arenaMatchData is not null, 30);
        // Kept from before the attack, to compare with later. A smaller number is a better place.
        var last = game.arenaMatchData.Int("arenaRank");
        client.Until(() => client.Text("arenaUI/rankContent") == last.ToString(), 5);
        var sand = player.Long("timeSand", "curPoints");
        client.Click("arenaUI/target1/attackBtn");
        client.Click("battleUI/tsAttackButton");
        // The points must fall by 50 to 60, so an attack that costs nothing or is paid for twice
        // fails here.
        Assert.InRange(player.Long("timeSand", "curPoints"), sand - 60, sand - 50);
        client.Until(() => game.arenaMatchData.Int("arenaRank") < last, 60);
        var place = game.arenaMatchData.Int("arenaRank");

        // The new place can be known while the battle is still on the screen. Open starts at the
        // main screen, so the battle has to end first.
        client.Until(() => !client.UI.isMatchBattling(), 30);
        Open();
        // One attack has been made, which leaves four.
        Assert.Equal(("4", place.ToString()), (client.Text("arenaUI/chanceLeft"), client.Text("arenaUI/rankContent")));
        client.Click("arenaUI/chestBtn");
        client.Click("rewardUI/okTitle");
        Assert.Equal(game.getArenaRankCoinNumber(place), arena.Int("arenaCoin"));
        // A second press doesn't open the chest again.
        client.Click("arenaUI/chestBtn");
        Assert.False(client.Shows("rewardUI"));

        KillAndStart();
        // attackTimes starts the day at 1, so 2 stands for a single attack. Neither it nor the
        // coins may be lost or counted again by the restart.
        Assert.Equal((game.getArenaRankCoinNumber(place), 2), (arena.Int("arenaCoin"), arena.Int("attackTimes")));
        Return(device: 1);
        Assert.Equal((game.getArenaRankCoinNumber(place), 2), (arena.Int("arenaCoin"), arena.Int("attackTimes")));
        Assert.False(game.isArenaRewardsReady());

        // The next day, attacks are cheap again and the chest is ready.
        server.Now += 24 * 3_600_000;
        client.Until(() => arena.Int("attackTimes") == 1 && game.isArenaRewardsReady(), 120);
    }

    /// <summary>Near the top, there are fewer opponents than columns.</summary>
    [Fact]
    public void A_column_without_an_opponent_doesnt_say_that_the_player_can_pay()
    {
        Grow(palace: 3, barrack: 1, soldiers: 10);
        Open();
        client.Until(() => game.arenaMatchData is not null, 30);
        var opponents = game.arenaMatchData["matchData"];
        // Leaves only the first opponent. The keys are copied with ToList because the loop removes
        // from the object that they come from.
        foreach (var other in opponents.keys.Skip(1).ToList()) opponents.RemoveField(other);
        client.UI.ctlArenaMatchUI.dataReceieved = true;
        client.Advance(1.2);
        // Of the five columns, only the first still has an opponent, so only that one may show the
        // check.
        Assert.Equal([true, false, false, false, false], Enumerable.Range(0, 5).Select(at => client.Shows($"arenaUI/target{at}/attackCheck")));
    }
}
