using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>Every command of the real game, answered by the game's own server.</summary>
[Collection(ClientTrees.Name)]
public sealed class ServedCommandTests : IDisposable
{
    /// <summary>
    /// The calls, in an order that gives each call what it needs from earlier ones. A name in capitals, such as
    /// "BEN", is replaced by an id from <see cref="ids"/>. Add a line for each new command.
    /// </summary>
    private const string Calls = """
        getRank {}
        getExpeditionMatch {}
        getArenaMatch {}
        updateArenaBattleResult {"urid":"u1","mode":"arena","stars":1}
        getRandomMatch {"winRate":65,"playerUnlockList":[]}
        unlockPlayers ["nobody"]
        getTargetMatch {"targetUUID":"BEN","urid":"attack","isRevenge":true}
        normalBattle {"mode":"target","defenderID":"BEN","isBroRevenge":false}
        uploadSingularSample {"playerInfo":{},"units":{},"battles":{},"strategies":{},"buff":{}}
        updateBattleResult {"urid":"u2","mode":"normal","stars":3,"oppID":"nobody"}
        protectStart {"addHours":8}
        protectOver {}
        brotherhoodCreate {"brotherhoodName":"Oak","brotherhoodIcon":"bro1","brotherhoodNation":"FR","brotherhoodDesc":"d"}
        brotherhoodGetList {"nation":"FR"}
        brotherhoodSearch {"brotherhoodName":"Oak"}
        brotherhoodAnnounce {"announcement":"hi"}
        brotherhoodWantedRequest {"urid":"r1"}
        acceptMember {"applicantID":"BEN"}
        declineMember {"applicantID":"CARL"}
        promoteOfficer {"promoteID":"BEN"}
        demoteOfficer {"demoteID":"BEN"}
        kickMember {"memberID":"BEN"}
        donateToBrotherhood {"resource":{"money":500},"syncKey":"k1"}
        brotherhoodTrain {"lightInfantryAmount":1}
        brotherhoodBarrackUpgrade {"newLv":2}
        brotherhoodUpgradeBuff {"buffIndex":"1"}
        brotherhoodActivateScroll {"type":"scroll","scrollIndex":"scroll18"}
        brotherhoodSellItem {"itemType":"item","itemIndex":"item1","itemLv":1,"sellAmount":2}
        brotherhoodBorrowUnits {"mode":"borrowUnits","unitType":"lightInfantry","amount":1,"syncKey":"k4"}
        getRandomBrotherhoodMatch {}
        brotherhoodWarStatusCheck {}
        getRandomBrotherhoodMemberMatch {}
        updateBrotherhoodBattleResult {"urid":"u3"}
        updateBrotherhoodBattleHandle {"lostMoney":1,"lostMaterial":1}
        brotherhoodUpgradeInventoryV2 {}
        queryCitiesData {"NearbyUCIDList":["af-kabul"]}
        queryCitiesDataByIDs {"updateRank":false,"requestedCitiesID":[]}
        uploadCityBattleValue {"ucid":"af-kabul"}
        uploadSyncData {"syncKey":"k6","reduceData":{"tsCost":20000,"units":{"lightInfantry":{"own":1}}}}
        uploadCityBattleDetails {"ucid":"TOWN","type":"player","units":{"lightInfantry":{"own":1}},"deployMulti":0}
        donateCivToCouncil {"count":1}
        councilActivatePolicy {"policyID":"policy4"}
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
        uploadSyncData {"syncKey":"k7","reduceData":{"units":{"lightInfantry":{"own":2}}}}
        rtsDeploy {"uaid":"match-1","sourceCity":"camp","targetCity":"rallywest","units":{"lightInfantry":{"own":2}}}
        rtsDeploy {"uaid":"match-1","sourceCity":"rallywest","targetCity":"rome","units":{"lightInfantry":{"own":1}}}
        rtsAccelerate {"uaid":"match-1","umid":"MARCH","key":"accelerate1","syncKey":"k5"}
        rtsRecall {"uaid":"match-1","umid":"MARCH"}
        rtsStrike {"uaid":"match-1","targetCity":"rome"}
        rtsMemo {"uaid":"match-1","targetCity":"rome","memo":"a"}
        quitBrotherhood {"memberID":"ANNA"}
        applyBrotherhood {"ubid":"OTHERS"}
        setInvitation {"invitationCode":"INVITATION"}
        getKeys {}
        bindAccount {"username":"Anna","password":"secret","nation":"FR","invitationCode":"","longitude":0,"latitude":0}
        loginTest {"username":"Anna","password":"secret"}
        """;

    private readonly Dictionary<string, string> ids = [];
    private readonly TestServer server = new();
    private readonly LogLines log = new();
    private readonly TemporaryFolder folder = new();
    private TestClient anna;

    public void Dispose()
    {
        log.Dispose();
        anna.Dispose();
        server.Dispose();
        folder.Dispose();
    }

    [Fact]
    public void The_server_understands_every_command()
    {
        Start("anna");
        anna.PlayAsGuest();
        // Without heartbeats and updates of the battle map, the client sends only the commands of the test, and what follows from them.
        anna.Game.enableHeartbeat = anna.Game.isRTSOk = false;
        anna.Until(() => anna.Game.initCitiesDataReceieved && anna.Game.r.cmds.Count == 0, 60);
        var (ben, carl) = (server.Guest(), server.Guest());
        (ids["ANNA"], ids["BEN"], ids["CARL"], ids["INVITATION"]) = (anna.Game.d.uuid, ben.Uuid, carl.Uuid, ben.Name);
        ids["TOWN"] = CityPlace.All.Values.First(place => !place.IsGreat && place.IsOpen(server.World.Now) && place.IsOpen(server.World.Now + 60_000)).Id;
        server.Change("units", ids["ANNA"], static units => units["lightInfantry"].SetField("own", 20));
        server.Change("playerInfo", ids["ANNA"], static info => info.SetField("maxPopulation", 100));
        server.World.Do(() => server.World.Players.Find(ids["ANNA"]).Report(Row.Of(("urid", "attack"), ("mode", "normal"), ("canRevenge", true), ("attackerPlayerInfo", Row.Of(("uuid", ben.Uuid))))));

        var refused = new List<string>();
        foreach (var call in Calls.Split('\n'))
        {
            var (command, parameter) = (call[..call.IndexOf(' ')], ids.Aggregate(call[call.IndexOf(' ')..], static (text, id) => text.Replace($"\"{id.Key}\"", $"\"{id.Value}\"")));
            var reply = Reply(command, new BSONObject(parameter));
            if (reply["request"]?.str != "success") refused.Add($"{command} {reply["failReason"]?.str}");
            // Before the battle's time is over, no soldiers can leave the camp.
            if (command == "normalBattle") server.Now = server.World.Now + 10_000;
            if (reply["callbackMarchData"] is { } march) ids["MARCH"] = march["umid"].str;
            if (command == "brotherhoodGetList") ids["OTHERS"] = reply["brotherhoodData"].list.First(static other => other["brotherhoodName"].str != "Oak")["ubid"].str;
            if (command != "brotherhoodCreate") continue;
            var own = reply["brotherhoodData"]["ubid"].str;
            anna.Game.d.db["interact"].SetField("ubid", own);
            foreach (var friend in new[] { ben, carl }) friend.Apply(own);
            Enrich(own);
        }
        // These two commands are refused because Anna has no weapon, and because Rome on the battle map isn't hers.
        Assert.Equal("rtsStrike verificationFailed, rtsMemo verificationFailed", string.Join(", ", refused));

        // The remaining commands are sent when a game starts. Dora's game finds that one of its files is damaged, and downloads it again. She
        // registers, and later has to log in again.
        anna.Dispose();
        folder.Write("dora/citiesHash.bytes", "noise");
        Start("dora");
        anna.Until(() => anna.Shows("startUI/trialChoice"), 60);
        anna.Game.register("Dora", "secret", "", "FR", 0, 0);
        anna.Until(() => anna.UI.initFinished, 60);
        anna.Game.needReLogin = true;
        anna.Until(() => !anna.UI.initFinished, 60);
        anna.Until(() => anna.UI.initFinished, 60);
        anna.Game.tellSoon();
        anna.Until(() => WasSent("heartbeat"), 60);
        Assert.DoesNotContain(log.Errors, line => line.StartsWith("ExceptionHandler"));

        // These two commands open the link, which may happen before the log begins.
        var unsent = ServiceTests.Commands.Except(["pelmo", "handshake"]).Where(command => !WasSent(command)).ToList();
        Assert.True(unsent.Count == 0, $"Give each a line in {nameof(Calls)}: {string.Join(", ", unsent)}");
    }

    private bool WasSent(string command) => log.Infos.Contains($"@@@{command} 连接完成! @ RemoteDatabaseX");

    private void Start(string device)
    {
        anna = new TestClient(server: server, data: Path.Combine(folder.Path, device));
        xDebug.allowLog = xDebug.allowRLog = anna.Game.showResponse = true;
    }

    /// <summary>Gives the brotherhood enough to pay for everything, and makes it the leader of the council.</summary>
    private void Enrich(string brotherhood)
    {
        server.Change("brotherhoods", brotherhood, static own =>
        {
            own.Set(("lv", 9), ("totalContribution", 1_000_000_000), ("money", 90_000), ("material", 90_000), ("timeSand", 90_000), ("civilizationRes", 90));
            own["scrolls"].SetField("scroll18", new BSONObject("""{"lv1Count":20,"power":0}"""));
            foreach (var (id, name) in new[] { ("item1", "Feather"), ("item2", "YewWood") }) own["items"].SetField(id, Row.Of(("itemName", name), ("count", 50), ("getCount", 0)));
        });
        server.Change("council", "", council =>
        {
            council["current"]["brotherhoods"][0].SetField("ubid", brotherhood);
            council["current"].SetField("civPoints", 9000);
            council["current"]["policies"]["policy4"].Set(("funcEnd", 0), ("status", 0));
        });
    }

    private BSONObject Reply(string command, BSONObject parameter)
    {
        const string mark = "服务器返回原始数据 ";
        var link = anna.Game.r;
        var before = log.Errors.Count(line => line.StartsWith(mark));
        var operation = typeof(RemoteDatabaseX).GetMethod(command);
        operation.Invoke(link, [operation.GetParameters()[0].ParameterType == typeof(XSONObject) ? parameter.ToXSONObject() : parameter]);
        // After "loginTest" has added another account, the game restarts with a new link, even if the old one still has results to hand over.
        anna.Until(() => anna.Game.r != link || link.isIdle, 60, "answer to " + command);

        var replies = log.Errors.Where(line => line.StartsWith(mark)).Skip(before).ToArray();
        // After these, the client sends another command by itself: to release the opponents, to pay for the arena, or to see where its soldiers are.
        var isFollowed = command is "getRandomMatch" or "joinRTSArena" || parameter.Text("sourceCity") == "camp";
        Assert.Equal((command, isFollowed ? 2 : 1), (command, replies.Length));
        var reply = new BSONObject(replies[0][mark.Length..]);
        if (reply["brotherhood"] is { } brotherhood) anna.Game.d.db.SetField("brotherhood", brotherhood.ToXSONObject());
        return reply;
    }
}
