/*
 * Checks that a guest who quits and starts the game again returns to the same account. Both
 * clients come from Start, which gives them the same server and data folder, and the uuid noted
 * from the first is compared with that of the second.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>The way into the city and out of it, on the game's own server.</summary>
[Collection(ClientTrees.Name)]
public sealed class EntryTests : IDisposable
{
    private readonly TemporaryFolder folder = new();
    private readonly TestServer server = new();

    public void Dispose()
    {
        server.Dispose();
        folder.Dispose();
    }

    [Fact]
    public void A_guest_reaches_the_city_quits_and_comes_back_to_it()
    {
        string uuid;
        // The block disposes of the first client before the second one opens the same data folder.
        using (var first = Start())
        {
            first.PlayAsGuest();
            uuid = first.Game.d.uuid;
            first.Game.incGem(7);
            first.Stage.Finish(TimeSpan.FromSeconds(30));
        }
        using var second = Start();
        second.Until(() => second.UI.initFinished, 60);
        Assert.Equal(uuid, second.Game.d.uuid);
    }

    private TestClient Start() => new(server: server, data: Path.Combine(folder.Path, "player"));
}
