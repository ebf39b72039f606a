using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Every command of the real game, answered by the game's own server.</summary>
[Collection(ClientTrees.Name)]
public sealed class ServedCommandTests
{
    /// <summary>In this order: later ones need what earlier ones brought.</summary>
    private const string Calls = """
        getRank {}
        getExpeditionMatch {}
        getArenaMatch {}
        updateArenaBattleResult {"urid":"u1","mode":"arena","stars":1}
        getRandomMatch {"winRate":65,"playerUnlockList":[]}
        unlockPlayers ["nobody"]
        uploadSingularSample {"playerInfo":{},"units":{},"battles":{},"strategies":{},"buff":{}}
        updateBattleResult {"urid":"u2","mode":"normal","stars":3,"oppID":"nobody"}
        protectStart {"addHours":8}
        protectOver {}
        brotherhoodCreate {"brotherhoodName":"Oak","brotherhoodIcon":"bro1","brotherhoodNation":"FR","brotherhoodDesc":"d"}
        brotherhoodGetList {"nation":"FR"}
        brotherhoodSearch {"brotherhoodName":"Oak"}
        brotherhoodAnnounce {"announcement":"hi"}
        brotherhoodWantedRequest {"urid":"r1"}
        donateToBrotherhood {"resource":{"money":500},"syncKey":"k1"}
        getRandomBrotherhoodMatch {}
        brotherhoodWarStatusCheck {}
        getRandomBrotherhoodMemberMatch {}
        updateBrotherhoodBattleHandle {"lostMoney":1,"lostMaterial":1}
        brotherhoodUpgradeInventoryV2 {}
        queryCitiesData {"NearbyUCIDList":["af-kabul"]}
        queryCitiesDataByIDs {"updateRank":false,"requestedCitiesID":[]}
        uploadCityBattleValue {"ucid":"af-kabul"}
        donateCivToCouncil {"count":1}
        payRespectToCouncil {"count":1}
        initRTSSession {}
        initRTSData {}
        getRTSArenaStandardData {"uaid":"World-1"}
        uploadMissionPoints {"points":5,"playerMission":1}
        getMissionRanks {}
        confirmMessage ["m1"]
        uploadSyncData {"syncKey":"k2","reduceData":{"gem":1}}
        updateGem {"syncKey":"k3","gem":1}
        updateTimesand {"newTime":5}
        updateVIPPoints {}
        feedback {"content":"fine"}
        getTranslationList {}
        uploadTranslation {"key":"Quote1","value":"v"}
        joinRTSArena {"uaid":"match-1"}
        """;

    [Fact]
    public void The_server_understands_every_command()
    {
        using var server = new TestServer();
        using var anna = new TestClient(server: server);
        anna.PlayAsGuest();
        // Only what the test sends is answered.
        anna.Game.enableHeartbeat = anna.Game.isRTSOk = false;
        anna.Until(() => anna.Game.initCitiesDataReceieved && anna.Game.r.cmds.Count == 0, 60);
        using var log = new LogLines();
        xDebug.allowLog = xDebug.allowRLog = anna.Game.showResponse = true;

        var refused = from call in Calls.Split('\n')
                      let parts = call.Split(' ', 2)
                      let reply = Reply(anna, log, parts[0], new BSONObject(parts[1]))
                      where reply["request"].str != "success"
                      select parts[0] + " " + reply["failReason"]?.str;

        // Only the council's own brotherhoods give to it.
        Assert.Equal(["donateCivToCouncil verificationFailed"], refused);
        Assert.DoesNotContain(log.Errors, line => line.StartsWith("ExceptionHandler"));
    }

    private static BSONObject Reply(TestClient player, LogLines log, string command, BSONObject parameter)
    {
        const string mark = "服务器返回原始数据 ";
        var link = player.Game.r;
        var before = log.Errors.Count(line => line.StartsWith(mark));
        typeof(RemoteDatabaseX).GetMethod(command).Invoke(link, [parameter]);
        player.Until(() => link.cmds.Count == 0 && link.nonBlockingResults.IsEmpty, 60);

        var replies = log.Errors.Where(line => line.StartsWith(mark)).Skip(before).ToArray();
        // Nobody looks for an opponent here: those on the list are given back at once. Who enters an arena pays.
        Assert.Equal((command, command is "getRandomMatch" or "joinRTSArena" ? 2 : 1), (command, replies.Length));
        var reply = new BSONObject(replies[0][mark.Length..]);
        if (command == "brotherhoodCreate") player.Game.d.db["interact"].SetField("ubid", reply["brotherhoodData"]["ubid"].str);
        if (reply["brotherhood"] is { } brotherhood) player.Game.d.db.SetField("brotherhood", brotherhood.ToXSONObject());
        return reply;
    }
}
