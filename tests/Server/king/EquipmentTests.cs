/*
 * Lets a player fight the same rival without and with equipment, which he uploads by heartbeat,
 * and compares the losses that the server works out. Then it lowers his palace and reads the bonus
 * that is left.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>The server's battles use the equipment in the attacker's slots.</summary>
[Collection(ClientTrees.Name)]
public class EquipmentTests
{
    [Fact]
    public void Equipment_counts_in_the_very_next_battle()
    {
        using var server = new TestServer();
        var (player, rival) = (server.Guest(), server.Guest());
        foreach (var device in new[] { player, rival })
            server.Arm(device, """
                "units":{"navy":{"own":400,"unitPhase":1,"atk":500,"health":1380,"atkSpeed":100,"atkAccuracy":50}}
                """);
        var bare = Lost();
        player.Beat("""
            "buildings":{"palaceLv":10,"barrackLv":20},"king":{"policy":{"slotData":[]},"equipment":{"slotData":["billowTomahawk","icyRing",""],
              "billowTomahawk":{"mainLv":25,"attachLv":1,"attachBuffType":""},"icyRing":{"mainLv":25,"attachLv":5,"attachBuffType":"navyHP"}}}
            """);
        var equipped = Lost();
        Assert.True(equipped < 0.95 * bare, $"Losses without equipment: {bare}, with equipment: {equipped}");

        // Equipment counts only up to the level that the palace allows.
        player.Beat("\"buildings\":{\"palaceLv\":1,\"barrackLv\":1}");
        // Both pieces still have mainLv 25, but with the palace at level 1 the bonus must be just
        // 5.
        Assert.Equal(5, server.Fight(player, rival.Uuid)["attackerBuffList"]["navyAtkBuff"].n);

        // Adds up the losses of 100 battles, so that one odd result hardly sways the comparison.
        long Lost() => Enumerable.Range(0, 100).Sum(_ => server.Fight(player, rival.Uuid)["attackerLostPercentage"].n);
    }
}
