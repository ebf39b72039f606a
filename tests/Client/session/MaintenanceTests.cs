/*
 * Checks what the game does when its link reports that the server is closed. Stopped swaps in a
 * link with globalStatus false and advances the client briefly, so that the maintenance window is
 * ready for the test. A null address means that no upgrade is needed.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class MaintenanceTests
{
    private static TestClient Stopped(string address)
    {
        var client = new TestClient();
        client.Game.r = new RemoteDatabaseX { i = client.Game, maintenanceMsg = "Closed\\nuntil noon", needUpgrade = address is not null, lastestURL = address ?? "", globalStatus = false };
        client.Advance(0.1);
        return client;
    }

    [Fact]
    public void A_game_that_is_closed_for_maintenance_says_why_and_then_quits()
    {
        using var client = Stopped(null);
        // The message holds a backslash and an n, which the window must show as a line break.
        Assert.Equal("Closed\nuntil noon", client.Text("maintenanceUI/info"));
        client.Advance(19);
        Assert.False(client.Platform.QuitAsked);
        client.Advance(2);
        Assert.True(client.Platform.QuitAsked);
    }

    [Theory]
    [InlineData("https://example.org/quorvel", false)]
    [InlineData("http://example.org/quorvel", true)]
    [InlineData("file:///bin/sh", true)]
    public void The_page_of_a_newer_version_opens_in_the_browser_only_if_its_address_is_secure(string address, bool quits)
    {
        using var client = Stopped(address);
        client.Click("maintenanceUI/btn");
        Assert.Equal((quits, quits ? null : address), (client.Platform.QuitAsked, client.Platform.ShownAddress));
        // Opening the page must also prevent the timed quit, which would otherwise have come
        // within these 30 seconds.
        client.Advance(30);
        Assert.Equal(quits, client.Platform.QuitAsked);
    }
}
