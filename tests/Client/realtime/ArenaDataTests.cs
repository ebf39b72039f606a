using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>An arena's data on the device must be right, in whatever order the servers' messages about it arrive.</summary>
[Collection(ClientTrees.Name)]
public sealed class ArenaDataTests : IDisposable
{
    private const string Arena = """
        {"ctl":{"uaid":"a1","arenaType":"Match","version":3},
         "cities":{"rome":{"points":1,"memo":"hi","marchData":{},"names":["x"]},"rallywest":{"points":0}},
         "player":{"cities":{"rome":{"deployData":{"units":{"Horseman":{"unitType":"cavalry","own":40}}},"marchData":{}},"rallywest":{"deployData":{},"marchData":{}},
           "delhi":{"deployData":{"units":{"Galley":{"unitType":"navy","own":80},"Warship":{"unitType":"navy","own":50}}},"marchData":{}}}}}
        """;

    private readonly SyncedGame game = new();
    private readonly RTSMap map;

    public ArenaDataTests()
    {
        var root = new SceneObject(new Stage(), "Root") { Active = false };
        game.u.i = game;
        game.u.rtsMap = map = root.Add(new RTSMap { root = root, i = game, u = game.u, cityList = new SceneObject(root.Stage, "cityList", root), mainButtonsUI = new SceneObject(root.Stage, "buttons", root) });
        Take(Arena);
        // Because of activeWorldID, the map believes that it has already shown this arena. Otherwise it would move its cameras, which this test doesn't have.
        game.activeUAID = map.activeWorldID = "a1";
        map.OnEnabled();
    }

    public void Dispose() => game.Dispose();

    /// <summary>
    /// A key is a path of names. If a name after the first one isn't in the arena's data yet, the value is stored under that name, and the rest of the
    /// path is ignored. Nothing changes if the command, the first name or the list to extend is unknown, if the path has only one name, or if the value
    /// is a JSON object instead of a text that contains one.
    /// </summary>
    [Theory]
    [InlineData("set", "cities.rome.points", "7", "cities.rome.points", "7")]
    [InlineData("set", "cities.rome.since", "1798600000123", "cities.rome.since", "1798600000123")]
    [InlineData("set", "cities.rome.points", "1798600000123", "cities.rome.points", "1798600000123")]
    [InlineData("set", "cities.rome.memo", "\"[war]\"", "cities.rome.memo", "\"[war]\"")]
    [InlineData("set", "cities.rome.memo", "\"[2]\"", "cities.rome.memo", "\"[2]\"")]
    [InlineData("set", "cities.rome.ownerInfo.username", "\"{\\\"uuid\\\":\\\"me\\\"}\"", "cities.rome.ownerInfo", "{\"uuid\":\"me\"}")]
    [InlineData("set", "cities.rome.marchData", "\"{\\\"m1\\\":{\\\"startTime\\\":1798600000123}}\"", "cities.rome.marchData.m1.startTime", "1798600000123")]
    [InlineData("set", "nowhere.rome", "7", "nowhere", "null")]
    [InlineData("set", "cities", "7", "cities.rome.points", "1")]
    [InlineData("set", "cities.rome.points", "{\"a\":1}", "cities.rome.points", "1")]
    [InlineData("arrayAdd", "cities.rome.names", "\"{\\\"n\\\":1}\"", "cities.rome.names", "[\"x\",{\"n\":1}]")]
    [InlineData("arrayAdd", "cities.rome.list", "1", "cities.rome.list", "null")]
    [InlineData("remove", "cities.rome", "\"memo\"", "cities.rome.memo", "null")]
    [InlineData("arrayRemove", "cities.rome.names", "\"x\"", "cities.rome.names", "[\"x\"]")]
    public void An_update_changes_the_value_at_its_key(string cmd, string key, string value, string path, string expected)
    {
        var before = At("cities.rome");
        map.handleUpdates(new BSONObject($$"""[{"cmd":"{{cmd}}","key":"{{key}}","value":{{value}}}]"""));
        Assert.Equal(expected, At(path)?.ToBSONObject().Print() ?? "null");
        // Rome's record is still the same object, so code that keeps a reference to it sees the new values.
        Assert.Same(before, At("cities.rome"));
    }

    /// <summary>
    /// The arena's whole state comes over one link, and updates come over another. Each link keeps its messages in order, but a message on one
    /// may overtake those on the other. When the link for updates breaks, the updates on their way are lost, and the server sends no more of
    /// them until the device asks for the whole state again.
    /// </summary>
    [Fact]
    public void The_device_ends_up_with_the_servers_state_whichever_message_comes_first()
    {
        for (var seed = 0; seed < 300; seed++)
        {
            var random = new Random(seed);
            var (points, version, isTold) = (1, 3, true);
            Queue<BSONObject> replies = new(), pushes = new();
            game.Link.cmds.Clear();
            game.getRTSArenaStandardDataCallback(Row.Of(("request", "success"), ("activeArenaData", State())));
            for (var step = 0; step < 60 || replies.Count + pushes.Count + game.Link.cmds.Count > 0; step++)
                switch (random.Next(step < 60 ? 10 : 6))
                {
                    case 0 or 1 when game.Link.cmds.Count > 0 && replies.Count == 0:
                        isTold = true;
                        replies.Enqueue(Row.Of(("request", "success"), ("activeArenaData", State())));
                        break;
                    case 2 or 3 when replies.Count > 0:
                        // The link removes a command before its answer is handled.
                        game.Link.Answer();
                        game.getRTSArenaStandardDataCallback(replies.Dequeue());
                        break;
                    case 4 or 5 when pushes.Count > 0:
                        var push = pushes.Dequeue();
                        if (push["ServiceName"].str == "MapUpdates") game.rtsMapUpdatesCallback(push);
                        else game.rtsInitRTSSessionPhase2Callback(push);
                        break;
                    case 6 or 7 or 8:
                        (points, version) = (random.Next(100), version + random.Next(1, 3));
                        if (isTold) pushes.Enqueue(new BSONObject($$"""{"ServiceName":"MapUpdates","uaid":"a1","version":{{version}},"updates":[{"cmd":"set","key":"cities.rome.points","value":{{points}}}]}"""));
                        break;
                    case 9 when random.Next(4) == 0:
                        isTold = false;
                        pushes.Clear();
                        pushes.Enqueue(Row.Of(("ServiceName", "InitRTSSessionPhase2"), ("request", "success")));
                        break;
                }
            Assert.Equal((seed, points, version), (seed, At("cities.rome.points").GetNumber(), At("ctl.version").GetNumber()));

            BSONObject State() => new BSONObject(Arena.Replace("\"points\":1,", $"\"points\":{points},").Replace("\"version\":3", $"\"version\":{version}"));
        }
    }

    [Theory]
    [InlineData("camp", "rome", "Horseman", 100, "rome.deployData.units.Horseman.own", 140)]
    [InlineData("camp", "rallywest", "Horseman", 100, "rallywest.deployData.units.Horseman.own", 100)]
    [InlineData("delhi", "rome", "Galley", 50, "delhi.deployData.units.Galley.own", 30)]
    [InlineData("delhi", "rome", "Warship", 50, "delhi.deployData.units.Warship.own", null)]
    [InlineData("delhi", "rome", "Galley", 50, "rome.marchData.m1.units.Galley.own", 50)]
    public void An_accepted_order_moves_its_troops_once(string source, string target, string unit, int own, string path, int? expected)
    {
        var reply = new BSONObject($$"""
            {"request":"success","version":5,"callbackMarchData":{"uaid":"a1","umid":"m1","sourceCity":"{{source}}","targetCity":"{{target}}","units":{"{{unit}}":{"unitType":"x","own":{{own}} } } } }
            """);
        // By now the player is looking at another arena.
        game.activeUAID = "other";
        game.rtsDeployCallback(reply);
        Assert.Equal(expected, At("player.cities." + path) is { } left ? (int)left.GetNumber() : null);

        // If the arena's data is as new as the reply, an update has already moved these troops, and the reply must not move them again.
        At("ctl").SetField("version", 5);
        game.rtsDeployCallback(reply);
        Assert.Equal(expected, At("player.cities." + path) is { } still ? (int)still.GetNumber() : null);
    }

    [Fact]
    public void The_list_of_places_that_can_send_troops_omits_the_target_and_is_only_a_copy()
    {
        map.activeLocationID = "rome";
        var sources = map.getPlayerDeployableCities();
        Assert.Equal(["delhi"], sources.keys);
        sources["delhi"]["units"]["Galley"].SetField("own", 0);
        Assert.Equal(80, At("player.cities.delhi.deployData.units.Galley.own").GetNumber());
        Assert.Null(map.getPlayerCityTroops("rallywest"));
    }

    [Fact]
    public void The_list_of_arenas_is_requested_again_when_it_is_a_minute_old()
    {
        game.getRTSInitData();
        Assert.Equal(["initRTSData"], game.Link.cmds);
        game.Link.Answer();
        game.initRTSDataReceieved = true;
        foreach (var (passed, asked) in new[] { (0, 0), (59_000, 0), (1_000, 1), (0, 0) })
        {
            game.d.serverTime += passed;
            game.getRTSInitData();
            Assert.Equal((passed, asked), (passed, game.Link.cmds.Count));
            game.Link.Answer();
        }
        // When an arena's countdown has run out, its screen asks for the list every two seconds, because the server may be a little late.
        game.d.serverTime += 2_000;
        game.renewArenas(2_000);
        Assert.Single(game.Link.cmds);
    }

    private XSONObject At(string path) => path.Split('.').Aggregate(game.rtsArenaData["a1"], (node, name) => node?[name]);

    private void Take(string state) => game.getRTSArenaStandardDataCallback(Row.Of(("request", "success"), ("activeArenaData", new BSONObject(state))));
}
