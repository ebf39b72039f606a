/*
 * Lets a simulated newcomer play for some minutes and checks from the recorded deeds and waits
 * that fights, upgrades and a chest come early enough. A second test reopens the folder of a city
 * that was left and compares the world's time.
 */
using Quorvel.Server;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class FirstMinutesTests
{
    [Fact, Trait(ClientTrees.Long, "")]
    public void A_newcomer_always_has_something_to_do()
    {
        using var player = new Newcomer();
        player.Play(5);
        Assert.InRange(player.Deeds.First(deed => deed.Text.StartsWith("fights")).Minute, 0, 2);
        Assert.True(player.Deeds.Count(deed => deed.Text.StartsWith("fights")) >= 6, player.ToString());
        Assert.Contains(player.Deeds, deed => deed.Text == "upgrades Palace to 2");
        Assert.Contains(player.Deeds, deed => deed.Text == "upgrades Barrack to 2");
        Assert.InRange(player.LongestWait.Seconds, 0, 45);

        // Twelve minutes after the start, the player has opened his first chest.
        player.Play(7);
        Assert.Contains(player.Deeds, deed => deed.Text == "empties a matchChest");
    }

    [Fact]
    public void A_city_that_is_kept_goes_on_from_the_time_at_which_its_player_left()
    {
        using var folder = new TemporaryFolder();
        long? left;
        using (var player = new Newcomer(folder.Path))
        {
            left = player.Server.Now += 28 * 24 * 3_600_000L;
            player.Leave();
        }
        using var played = new GameServer(new ServerSettings { Folder = Path.Combine(folder.Path, "world") });
        // The subtraction binds more tightly than ??, so a missing time yields -1 and fails the
        // range. Up to a minute may pass between leaving and reopening.
        Assert.InRange(played.World.Now - left ?? -1, 0, 60_000);
    }
}
