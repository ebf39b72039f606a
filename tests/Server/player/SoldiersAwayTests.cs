using Quorvel.Client;
using Xunit;

namespace Quorvel.Tests;

/// <summary>Soldiers who have left the camp, and what becomes of them.</summary>
[Collection(ClientTrees.Name)]
public sealed class SoldiersAwayTests : IDisposable
{
    /// <summary>The most soldiers that the server accepts in the camps of a city with a palace of level 1: twice as many as fit in.</summary>
    private const int Camps = 420;

    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device player;
    private int beats;

    public SoldiersAwayTests() => player = server.Guest();

    public void Dispose() => server.Dispose();

    [Theory]
    [InlineData("\"tsCost\":3,\"gem\":2,", "ServiceUploadCityBattleDetails3", "\"ucid\":\"nowhere\",\"units\":{\"navy\":{\"own\":5}}")]
    [InlineData("", "ServiceRTSOperation", "\"cmd\":\"rtsDeploy\",\"uaid\":\"nowhere\",\"marchData\":{\"sourceCity\":\"camp\",\"units\":{\"navy\":{\"own\":5}}}")]
    public void A_refused_order_sends_the_soldiers_home_at_once(string way, string service, string order)
    {
        player.Beat("\"units\":{\"navy\":{\"own\":8,\"unitPhase\":1}}");
        player.Ask("ServiceUploadSyncData", $"\"syncKey\":\"k\",\"reduceData\":{{{way}\"units\":{{\"navy\":{{\"own\":5}}}}}}");
        Assert.Equal("failed", player.Ask(service, order)["request"].str);
        // The same order again must not send the soldiers home a second time.
        player.Ask(service, order);

        var home = Assert.Single(player.Beat("\"gem\":1")["playerUpdate"]["messages"].list)["reduceData"];
        Assert.Equal(-5, home["units"]["navy"]["own"].n);
        Assert.Equal(way != "", home["tsCost"]?.n == -3 && home["gem"]?.n == -2);
    }

    /// <summary>Here, the player's device always claims that the camps are full, and never subtracts the soldiers who leave.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Soldiers_who_never_left_dont_come_home(bool march)
    {
        const int Army = 200, Many = 2_000_000_000;
        Tell(Many);
        var map = Join();
        for (var round = 0; round < 20; round++)
        {
            Tell(Many, Order(round, march ? Army : Many));
            if (!march) Tell(Many);
            else
            {
                March(map, $"\"syncKey\":\"o{round}\",", "camp", "rallywest", Army);
                var id = March(map, "", "rallywest", "sydney", Army)["callbackMarchData"]["umid"].str;
                player.Ask("ServiceRTSOperation", $"\"cmd\":\"recall\",\"uaid\":\"{map}\",\"umid\":\"{id}\"");
                Tell(Many, keys: Messages());
            }
        }
        Assert.InRange(Stored, Camps, Camps + Army);
    }

    /// <summary>
    /// In each round, the device reports that all soldiers have left, then that the camps are full again, and then that those who left are back. Or it reports at
    /// once that far more soldiers have left than there were, as if many had been trained in between. The clock stands still.
    /// </summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Armies_cant_be_trained_one_after_another_in_no_time(bool atOnce)
    {
        const int Many = 1_000_000;
        for (var round = 0; round < 50; round++)
        {
            var all = Stored;
            Tell(0, Order(round, atOnce ? Many : all));
            if (!atOnce) Tell(Camps, Order(round, all));
            Tell(atOnce ? Many : all + Camps);
        }
        Assert.InRange(Stored, 5 * Camps, 15 * Camps);
        var most = Stored;
        Tell(most + 1);
        Assert.Equal(most, Stored);
    }

    /// <summary>Here, armies of many sizes come home to full camps while others leave, all in the same upload.</summary>
    [Fact]
    public void Armies_come_and_go_in_overfull_camps()
    {
        var (home, map) = (Camps, Join());
        Tell(home);
        for (var round = 0; round < 12; round++)
        {
            var (back, army) = (150 + 100 * round, 50 + 100 * round);
            SendHome(round, back);
            Tell(home += back - army, Order(round, army), $"\"home{round}\":1");
            Assert.Equal(home, Stored);
            // Half of the orders are never carried out, and their soldiers stay in the camps.
            if (round % 2 == 0) Assert.Equal("success", March(map, $"\"syncKey\":\"o{round}\",", "camp", "rallywest", army)["request"].str);
            else home += army;
            Tell(home);
            Assert.Equal(home, Stored);
        }
    }

    /// <summary>Here, some soldiers leave. Before the server gets the command that sends them to the map, another army comes home and fills the camps.</summary>
    [Fact]
    public void Soldiers_who_have_just_left_take_no_space_from_those_who_come_home()
    {
        const int Army = 150;
        var map = Join();
        Tell(Camps / 2);
        Tell(Camps / 2 + 10 - Army, Order(0, Army));
        SendHome(0, Camps);
        var home = Camps / 2 + 10 - Army + Camps;
        Tell(home, Order(0, Army), "\"home0\":1");
        Assert.Equal("success", March(map, "\"syncKey\":\"o0\",", "camp", "rallywest", Army)["request"].str);
        Tell(home);
        Assert.Equal(home, Stored);
    }

    /// <summary>All of this happens before one upload: most soldiers leave overfull camps, new ones are trained in their place, and another army comes home.</summary>
    [Fact]
    public void Nobody_is_missing_if_the_army_that_made_room_for_new_soldiers_comes_back()
    {
        const int Left = 624, New = 185, Back = 583;
        Tell(Camps);
        SendHome(0, 228);
        Tell(Camps + 228, keys: "\"home0\":1");
        SendHome(1, Back);
        var home = Camps + 228 - Left + New + Back;
        Tell(home, Order(0, Left), "\"home1\":1");
        // The order was refused.
        Tell(home + Left);
        Assert.Equal(home + Left, Stored);
    }

    /// <summary>Older versions of the game let the player send soldiers away who are still fighting, and deduct those who have fallen only after that.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Nobody_marches_away_from_a_battle(bool isOrdered)
    {
        const int Army = 100;
        var (map, strong) = (Join(), server.Guest());
        server.Arm(strong, """ "units":{"heavyInfantry":{"own":50,"unitPhase":1,"atk":500,"health":1380,"atkSpeed":100,"atkAccuracy":50}} """);
        Tell(Army);
        Assert.Equal("success", Send(0));
        Assert.InRange(server.Fight(player, strong.Uuid, "normal")["unitsLost"]["lightInfantry"].n, 1, Army);
        Assert.Equal("failed", Send(1));
        if (!isOrdered)
            Assert.Contains(player.Beat("\"gem\":1")["playerUpdate"]["messages"].list, static message => message["reduceData"]?["units"]["lightInfantry"]["own"].n == -Army);
        // Soldiers who were already away don't take part in the battle.
        Assert.Equal("success", March(map, "", "rallywest", "sydney", Army)["request"].str);
        server.Now += 10_000;
        Assert.Equal("success", Send(2));

        string Send(int number)
        {
            if (isOrdered) Tell(0, Order(number, Army));
            else player.Ask("ServiceUploadSyncData", $"\"syncKey\":\"o{number}\",\"reduceData\":{{\"units\":{{\"lightInfantry\":{{\"own\":{Army}}}}}}}");
            var reply = March(map, isOrdered ? $"\"syncKey\":\"o{number}\"," : "", "camp", "rallywest", Army);
            Tell(Army);
            return reply["request"].str;
        }
    }

    private void SendHome(int number, int soldiers) => server.World.Do(() => server.World.Players.Find(player.Uuid).Send(
        new BSONObject($"{{\"hide\":1,\"syncKey\":\"home{number}\",\"reduceData\":{{\"units\":{{\"lightInfantry\":{{\"own\":-{soldiers}}}}}}}}}")));

    private long Stored => server.World.Do(() => server.World.Players.Find(player.Uuid)["units"]["lightInfantry"]["own"].n);

    private string Join() => player.Ask("ServiceRTSOperation", "\"cmd\":\"joinArena\",\"uaid\":\"match-1\"")["activeArenaData"]["ctl"]["uaid"].str;

    private string Order(int number, long army) => $"\"o{number}\":{{\"command\":\"rtsDeploy\",\"takes\":{{\"units\":{{\"lightInfantry\":{{\"own\":{army}}}}}}},\"at\":{server.Now}}}";

    private BSONObject March(string map, string order, string from, string to, int army) => player.Ask("ServiceRTSOperation",
        $"{order}\"cmd\":\"rtsDeploy\",\"marchData\":{{\"uaid\":\"{map}\",\"sourceCity\":\"{from}\",\"targetCity\":\"{to}\",\"units\":{{\"lightInfantry\":{{\"own\":{army}}}}}}}");

    /// <summary>The keys of the messages that have sent soldiers home since the last upload.</summary>
    private string Messages() => string.Join(',', player.Beat($"\"gem\":{++beats},\"orders\":{{}}")["playerUpdate"]["messages"].list
        .Where(static message => message["reduceData"] is not null).Select(static message => $"\"{message["syncKey"].str}\":1"));

    private void Tell(long soldiers, string orders = "", string keys = "") => player.Beat($$$"""
        "gem":{{{++beats}}},"syncKeys":{{{{keys}}}},"orders":{{{{orders}}}},"units":{"lightInfantry":{"own":{{{soldiers}}},"unitPhase":1,"atk":50,"health":138,"atkSpeed":100,"atkAccuracy":50}}
        """);
}
