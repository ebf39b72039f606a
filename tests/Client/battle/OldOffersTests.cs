/*
 * Searches for opponents, shields everyone found directly in the server's world, and searches
 * again once the clock has moved on by 25 minutes. The order matters: the shields must be stored
 * and the client's cached list must have expired before the second search. The attack at the end
 * shows that the new opponent can really be fought.
 */
namespace Quorvel.Tests;

/// <summary>The player leaves the battle screen open for a while. In the meantime, all opponents on his list get shields.</summary>
public sealed class OldOffersTests : PlayedGame
{
    [Fact]
    public void Whoever_searches_again_after_a_long_pause_meets_nobody_from_the_old_list()
    {
        Grow(palace: 2, barrack: 2, soldiers: 100);
        client.Click("mainUI/battleButtonInner");
        client.Click("battleEntranceUI/matchTile");
        client.Until(() => client.Shows("battleUI/tsAttackButton"), 30);
        // The match list keeps its expiry time among the opponents' ids, and that key names no
        // player who could be looked up.
        var old = game.playerMatchList.keys.Where(id => id != "validUntil").ToArray();
        server.World.Do(() =>
        {
            foreach (var other in old.Select(server.World.Players.Find))
            {
                other["battles"].SetField("protectUntil", long.MaxValue);
                other.Keep("battles");
            }
        });

        server.Now += 25 * 60_000;
        client.Until(() => !game.isOppCacheValid("normal", ""), 60);
        client.Click("battleUI/tsMatchButton");
        client.Until(() => client.Shows("battleUI/matchedUI"), 30);
        Assert.DoesNotContain(client.UI.ctlBattleUI.oppID, old);
        client.Click("battleUI/tsAttackButton");
        client.Until(() => game.getAllAttackReports().Count == 1, 20);
    }
}
