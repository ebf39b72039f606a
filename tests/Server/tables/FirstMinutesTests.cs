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
}
