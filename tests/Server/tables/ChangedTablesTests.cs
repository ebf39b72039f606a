/*
 * Plays cities that are older than a change of the tables. Both tests let a player store
 * something, alter the static tables in the course of a server restart, and then compare what the
 * player receives with what he had before. One talks to the server as a bare device and follows
 * each answer, the other runs the whole client twice on the same data folder. Dispose undoes the
 * changes, since the tables outlive the test.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>
/// Changed tables reach players who already have a city, and take nothing from them. The tables are static, so no other test may use them at the
/// same time.
/// </summary>
[Collection(ClientTrees.Name)]
public sealed class ChangedTablesTests : IDisposable
{
    private const string NewTask = "task1299";

    private readonly TestServer server = new();
    private readonly TemporaryFolder folder = new();
    /// <summary>
    /// Read when the test class is created, before a test raises the price, so that Dispose can
    /// write the old value back.
    /// </summary>
    private readonly long price = Goods["price"].n;

    private static BSONObject Goods => Tables.Of("gameSettings")["shopControl"]["item"]["expPkg1"];

    public void Dispose()
    {
        Goods.SetField("price", price);
        Tables.Of("Tasks").RemoveField(NewTask);
        server.Dispose();
        folder.Dispose();
    }

    [Fact]
    public void A_device_fetches_everything_once_after_the_tables_have_changed_but_not_after_a_mere_restart()
    {
        var device = server.Guest();
        Assert.Equal("success", Begin("\"gem\":1")["request"].str);
        server.Restart();
        Assert.Equal("success", Begin("\"gem\":2")["request"].str);

        server.Restart(() =>
        {
            Goods.SetField("price", price + 7);
            Tables.Of("Tasks").AddField(NewTask, Tables.Of("Tasks")["task1"].Copy());
        });
        // Gives the next heartbeat a report to act on: r1 is unhandled until its key arrives in
        // syncKeys.
        server.World.Do(() =>
        {
            server.World.Store.Keep("attackReports", device.Uuid + " r1", Row.Of(("urid", "r1"), ("handled", false)));
            server.World.Store.Find("reports", device.Uuid)["attackReports"].SetField("r1", 1);
        });
        server.World.Do(() => server.World.Players.Find(device.Uuid)["buildings"].SetField("maxUpgrade", 2));
        // The answer only demands a resync, yet the data sent along must not be lost: the login
        // below shows the 3 gems, the rewarded task and the handled report.
        Assert.Equal("""{"needResync":1}""", Begin("\"gem\":3,\"tasks\":{\"task1\":{\"assigned\":1,\"done\":1,\"rewarded\":1}},\"syncKeys\":{\"r1\":5}").Print());
        var player = device.LogIn();
        Assert.Equal(price + 7, player["gameSettings"]["shopControl"]["item"]["expPkg1"]["price"].n);
        Assert.Equal((3, 1, 0), (player["playerInfo"]["gem"].n, player["tasks"]["task1"]["rewarded"].n, player["tasks"][NewTask]["assigned"].n));
        Assert.True(player["battles"]["attackReports"][0]["handled"].b);
        Assert.Equal(4, player["buildings"]["maxUpgrade"].n);

        // If the game ends before it has stored the new tables, it must fetch them when it starts again.
        device.ShakeHands();
        Assert.Equal("""{"needResync":1}""", Begin("\"gem\":3").Print());
        device.LogIn();
        Assert.Equal("success", Begin("\"gem\":4")["request"].str);

        // The data goes in as raw JSON fields. Of the three braces on each side, two become the
        // literal brace around playerData.
        BSONObject Begin(string data) =>
            device.Ask("ServiceHeartbeat", $"\"playerData\":{{{data}}},\"brotherhoodData\":{{}},\"heartbeatInitSession\":\"{device.Session}\"");
    }

    [Fact]
    public void A_player_finds_new_prices_in_his_old_city()
    {
        var before = "";
        using (var client = Start())
        {
            client.PlayAsGuest();
            client.Game.d.db["units"]["cavalry"].SetField("own", 5);
            client.Game.sync.setUnits();
            client.Game.syncLocalDB();
            before = Belongings(client);
            Assert.True(client.Stage.Finish(Device.Patience));
        }
        server.Restart(() => Goods.SetField("price", price + 7));
        using var again = Start();
        again.Until(() => again.UI.initFinished, 60);
        Assert.Equal(price + 7, again.Game.d.db["gameSettings"]["shopControl"]["item"]["expPkg1"]["price"].GetNumber());
        Assert.Equal(before, Belongings(again));
    }

    private TestClient Start() => new(server: server, data: folder.Path);

    /// <summary>
    /// The uuid is part of the text, so a fresh guest account with equal goods wouldn't pass for
    /// the old city.
    /// </summary>
    private static string Belongings(TestClient client)
    {
        var db = client.Game.d.db;
        return $"{client.Game.d.uuid} {db["units"]["cavalry"]["own"].GetNumber()} soldiers, {db["playerInfo"]["gem"].GetNumber()} gems, buildings {db["buildings"].ToBSONObject()}";
    }
}
