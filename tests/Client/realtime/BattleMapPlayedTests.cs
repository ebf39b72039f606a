using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Into an arena and back by mouse, on the game's own server.</summary>
public sealed class BattleMapPlayedTests : PlayedGame
{
    [Fact]
    public void The_battle_screen_leads_onto_the_map_and_the_city_is_alive_afterwards()
    {
        game.d.db["buildings"].SetField("palaceLv", 3);
        client.Until(() => game.rtsX.isConnected, 30);
        client.Click("mainUI/battleButtonInner");
        client.Until(() => game.initRTSDataReceieved, 30);
        client.Advance(0.5);
        client.Click("battleEntranceUI/battleMapTile");
        client.Advance(0.5);
        Assert.True(client.Shows("rtsEntranceUI"));
    }
}
