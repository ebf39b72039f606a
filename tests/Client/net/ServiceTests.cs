/*
 * Checks, without a network, how the client turns a call into a request and where it sends the
 * reply. Rows cuts the Services table into test cases; a case calls the RemoteDatabaseX method by
 * reflection, inspects the queue, builds the request with socketEncode and finally hands a made-up
 * reply to socketCallback. The expected requests are filled from the small game state that the
 * fields and the constructor set up, so a change there must be matched in the table. Commands
 * reads the names of the handler's EncodeRequest methods, and a separate test uses it to find
 * commands that the table lacks.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>For each service: the game's call, the request that it builds, and the method that handles the reply.</summary>
[Collection(ClientTrees.Name)]
public sealed class ServiceTests : IDisposable
{
    // Each line has three parts, separated by " :".
    // 1. The command, the number of requests that two equal calls in a row put in the queue, and the parameter's fields. "!" marks required fields.
    // 2. The request's fields, in order. A class name at the beginning stands for two fields: "serviceClass" with this name, and the usual "serverName".
    // 3. The method that handles the reply, if there is one.
    private const string Services = """
        getRank 1 : ServiceGetRank uuid=me v3=true password=pw nation=CN : getRankCallback
        getExpeditionMatch 1 : ServiceGetExpeditionMatch uuid=me password=pw nation=CN : getExpeditionMatchCallback
        getArenaMatch 1 : ServiceArenaMatch uuid=me password=pw : getArenaMatchCallback
        updateArenaBattleResult 1 stars=3 : ServiceUploadArenaBattleFinale uuid=me password=pw battleFinale={"stars":3} : updateArenaBattleResultCallback
        getRandomMatch 1 firstMatch=true winRate!=55 playerUnlockList=["x"] : ServiceRandomMatch uuid=me password=pw winRate=55 gloryMedals=70 playerUnlockList=["x"] : randomMatchCallback
        normalBattle 1 mode=arena uuid=other stars=1 : mode=arena uuid=me stars=1 serviceClass=ServiceBattle serverName=StonevaleGeneric ubid=b1 password=pw : normalBattleCallback
        getTargetMatch 1 targetUUID!=t urid!=r isRevenge!=false isBroRevenge=true : ServiceTargetMatch uuid=me ubid=b1 password=pw targetUUID=t urid=r isRevenge=false isBroRevenge=true : getTargetMatchCallback
        unlockPlayers 1 a=1 : ServiceUnlockPlayers uuid=me password=pw playerUnlockList={"a":1} :
        uploadSingularSample 1 units={} : ServiceUploadSingularSample gloryMedals=70 sample={"units":{}} :
        updateBattleResult 1 stars=3 : ServiceUploadMatchBattleFinale uuid=me password=pw battleFinale={"stars":3} :
        protectStart 1 addHours!=8 : ServiceProtect mode=start addHours=8 uuid=me password=pw : protectStartCallback
        protectOver 1 : ServiceProtect mode=over uuid=me password=pw :

        brotherhoodCreate 1 brotherhoodName=B : brotherhoodName=B serviceClass=ServiceBrotherhoodRegister serverName=StonevaleGeneric username=anna uuid=me password=pw :
        brotherhoodGetList 1 nation=CN : nation=CN serviceClass=ServiceBrotherhoodGetList serverName=StonevaleGeneric username=anna uuid=me password=pw : brotherhoodGetListCallback
        brotherhoodSearch 1 brotherhoodName=B : brotherhoodName=B serviceClass=ServiceBrotherhoodSearch serverName=StonevaleGeneric username=anna uuid=me password=pw : brotherhoodSearchCallback
        applyBrotherhood 1 ubid!=b7 : ServiceBrotherhoodApply uuid=me password=pw ubid=b7 : applyBrotherhoodCallback
        acceptMember 2 applicantID!=x : ServiceBrotherhoodOperation mode=accept uuid=me password=pw ubid=b1 applicantID=x :
        declineMember 2 applicantID!=x : ServiceBrotherhoodOperation mode=decline uuid=me password=pw ubid=b1 applicantID=x :
        promoteOfficer 1 promoteID!=x : ServiceBrotherhoodOperation mode=promote uuid=me password=pw ubid=b1 promoteID=x : promoteOfficerCallback
        demoteOfficer 1 demoteID!=x : ServiceBrotherhoodOperation mode=demote uuid=me password=pw ubid=b1 demoteID=x : demoteOfficerCallback
        kickMember 1 memberID!=x : ServiceBrotherhoodOperation mode=kick uuid=me password=pw ubid=b1 memberID=x : kickMemberCallback
        quitBrotherhood 1 memberID!=x : ServiceBrotherhoodOperation mode=quit uuid=me password=pw ubid=b1 memberID=x : quitBrotherhoodCallback
        brotherhoodWantedRequest 2 urid=r : ServiceBrotherhoodOperation mode=wanted uuid=me password=pw ubid=b1 wantedItem={"urid":"r"} :
        brotherhoodBorrowUnits 2 mode=borrowUnits username=anna amount=3 : mode=borrowUnits username=anna amount=3 serviceClass=ServiceBrotherhoodOperation serverName=StonevaleGeneric uuid=me ubid=b1 password=pw : brotherhoodBorrowUnitsCallback
        brotherhoodAnnounce 1 announcement!=hi : ServiceBrotherhoodAnnounce uuid=me username=anna password=pw ubid=b1 announcement=hi : brotherhoodAnnounceCallback

        donateToBrotherhood 1 gem=1 : ServiceBrotherhoodDonation2 uuid=me username=anna password=pw ubid=b1 donationInfo={"gem":1} : donateToBrotherhoodCallback
        brotherhoodTrain 1 gem=1 : ServiceBrotherhoodTrain uuid=me username=anna password=pw ubid=b1 trainCostData={"gem":1} : brotherhoodTrainCallback
        brotherhoodBarrackUpgrade 2 gem=1 : ServiceBrotherhoodBarrackUpgrade uuid=me username=anna password=pw ubid=b1 upgradeData={"gem":1} : brotherhoodBarrackUpgradeCallback
        brotherhoodActivateScroll 2 gem=1 : ServiceBrotherhoodActivateScroll2 uuid=me username=anna password=pw ubid=b1 scrollActivateData={"gem":1} : brotherhoodActivateScrollCallback
        brotherhoodUpgradeInventoryV2 2 gem=1 : ServiceBrotherhoodUpgradeInventory uuid=me username=anna password=pw ubid=b1 :
        brotherhoodSellItem 1 gem=1 : ServiceBrotherhoodSellItem uuid=me username=anna password=pw ubid=b1 sellInventoryItem={"gem":1} : brotherhoodSellItemCallback
        brotherhoodUpgradeBuff 2 gem=1 : ServiceBrotherhoodUpgradeBuff uuid=me username=anna password=pw ubid=b1 upgradeBuff={"gem":1} : brotherhoodUpgradeBuffCallback

        getRandomBrotherhoodMatch 1 : ServiceBrotherhoodRandomMatch uuid=me password=pw ubid=b1 gloaryMedals=5 : brotherhoodRandomMatchingCallback
        getRandomBrotherhoodMemberMatch 1 : ServiceBrotherhoodRandomMemberMatch uuid=me password=pw ubid=b1 oppUBID=b2 memberRank=-1 memberCount=1 : brotherhoodRandomMemberMatchCallback
        updateBrotherhoodBattleResult 1 stars=3 : ServiceUploadBrotherhoodBattleFinale uuid=me password=pw ubid=b1 battleFinale={"stars":3} :
        updateBrotherhoodBattleHandle 1 lostMoney!=5000000000 lostMaterial!=6 : ServiceBrotherhoodBattleResult mode=brotherhood uuid=me password=pw ubid=b1 lostMoney=5000000000 lostMaterial=6 :
        brotherhoodWarStatusCheck 1 : ServiceBrotherhoodWarStatusCheck uuid=me password=pw ubid=b1 :

        queryCitiesData 1 a=1 : ServiceGetCitiesData uuid=me ubid=b1 username=anna password=pw query={"a":1} : queryCitiesDataCallback
        queryCitiesDataByIDs 2 a=1 : ServiceGetCitiesDataByIDs uuid=me ubid=b1 username=anna password=pw query={"a":1} : queryCitiesDataByIDsCallback
        uploadCityBattleValue 2 ucid=c : ucid=c serviceClass=ServiceUploadCityBattleValue serverName=StonevaleGeneric uuid=me ubid=b1 username=anna password=pw : uploadCityBattleValueCallback
        uploadCityBattleDetails 2 ucid=c username=x id=x uuid=x ubid=x type=player units={} deployMulti=2 : ucid=c username=anna id=x uuid=me ubid=b1 type=player units={} deployMulti=2 serviceClass=ServiceUploadCityBattleDetails3 serverName=StonevaleGeneric password=pw : uploadCityBattleDetailsCallback

        donateCivToCouncil 2 count!=9 : ServiceCouncilDonateCiv uuid=me ubid=b1 username=anna password=pw count=9 : donateCivToCouncilCallback
        payRespectToCouncil 2 count!=1 : ServiceCouncilDonateRespect uuid=me ubid=b1 username=anna password=pw count=1 : payRespectToCouncilCallback
        councilActivatePolicy 2 policyID!=policy2 : ServiceCouncilActivatePolicy uuid=me ubid=b1 username=anna password=pw policyID=policy2 : councilActivatePolicyCallback

        initRTSSession 1 : ServiceInitRTSSession uuid=me sessionKey=TK : initRTSSessionCallback
        initRTSData 1 : ServiceRTSOperation cmd=getAvailableArenaList uuid=me password=pw : initRTSDataCallback
        joinRTSArena 1 uaid!=a1 : ServiceRTSOperation cmd=joinArena uuid=me password=pw uaid=a1 : joinRTSArenaCallback
        getRTSArenaStandardData 1 uaid!=a1 : ServiceRTSOperation cmd=getRTSArenaStandardData uuid=me password=pw uaid=a1 : getRTSArenaStandardDataCallback
        rtsDeploy 1 uaid=a1 : ServiceRTSOperation cmd=rtsDeploy uuid=me password=pw marchData={"uaid":"a1"} : rtsDeployCallback
        rtsAccelerate 1 uaid!=a1 umid!=m1 key!=accelerate1 syncKey!=s1 : ServiceRTSOperation cmd=accelerate uuid=me password=pw uaid=a1 umid=m1 key=accelerate1 syncKey=s1 : rtsAccelerateCallback
        rtsRecall 2 uaid!=a1 umid!=m1 : ServiceRTSOperation cmd=recall uuid=me password=pw uaid=a1 umid=m1 : rtsRecallCallback
        rtsStrike 1 uaid!=a1 targetCity!=rome : ServiceRTSOperation cmd=strike uuid=me password=pw uaid=a1 targetCity=rome : rtsStrikeCallback
        rtsMemo 2 uaid!=a1 targetCity!=rome memo!=hi : ServiceRTSOperation cmd=memo uuid=me password=pw uaid=a1 targetCity=rome memo=hi : rtsMemoCallback

        uploadMissionPoints 2 points=4 : ServiceUploadMissionPoints uuid=me password=pw missionPoints={"points":4} :
        getMissionRanks 1 : ServiceGetMissionRanks uuid=me password=pw : getMissionRanksCallback
        confirmMessage 1 a=1 : ServiceConfirmMessage uuid=me password=pw confirmedMessages={"a":1} :
        uploadSyncData 2 syncKey=k reduceData={"gem":1} : ServiceUploadSyncData uuid=me password=pw syncKey=k reduceData={"gem":1} :
        uploadSyncData 2 syncKey=k reduceData={"gem":1} prizes=[{"type":"money"}] : ServiceUploadSyncData uuid=me password=pw syncKey=k reduceData={"gem":1} prizes=[{"type":"money"}] :
        uploadSyncData 2 reduceData={"gem":1} : ServiceUploadSyncData uuid=me password=pw :
        updateGem 2 gem!=50 syncKey=k : ServiceUpdateGem uuid=me password=pw gem=20 syncKey=k usedGem=50 :
        updateGem 2 gem=50 : ServiceUpdateGem uuid=me password=pw gem=20 :
        updateTimesand 1 newTime!=5 : ServiceUpdateTimesand uuid=me password=pw newTime=5 :
        updateVIPPoints 2 : ServiceUpdateVIPPoints uuid=me password=pw currentPoints=9 :
        feedback 2 content!=hi : ServiceFeedback uuid=me ubid=b1 username=anna password=pw sendTime=1798600000123 content=hi :

        register 1 username!=u password!=p invitationCode!= nation!=CN longitude!=1 latitude!=-2 : ServiceRegister username=u password=p nation=CN invitationCode= longitude=1 latitude=-2 heartbeatInitSession=s1 permKey=PK memKey=7 :
        autoRegister 1 : serviceClass=ServiceAutoRegister permKey=PK memKey=7 clientLng=EN heartbeatInitSession=s1 :
        login 1 username!=u password!=p : ServiceLogin username=u password=p heartbeatInitSession=s1 :
        loginTest 1 username!=u password!=p : ServiceLoginTest username=u password=p : loginTestCallback
        bindAccount 1 username!=u password!=p invitationCode!=i nation!=CN longitude!=1 latitude!=-2 : ServiceBindAccount uuid=me username=u password=p nation=CN invitationCode=i longitude=1 latitude=-2 :
        setInvitation 1 invitationCode!=i : ServiceSetInvitation uuid=me password=pw invitationCode=i : setInvitationCallback
        getTranslationList 2 : ServiceGetTranslationList uuid=me Language=DE : getTranslationListSucceeded
        uploadTranslation 2 key!=Gem value!=Edelstein : ServiceUploadTranslation uuid=me lng=DE key=Gem value=Edelstein :
        """;

    /// <summary>
    /// Similar values differ on purpose of the comparison: gloryMedals is 70 under battles but 5
    /// under brotherhood, and ubid is b1 for the own brotherhood but b2 for the opponent. A request
    /// that reads the wrong branch therefore doesn't match its line. The single member x is what
    /// makes memberCount 1.
    /// </summary>
    private readonly GameState game = new("""
        {"playerInfo":{"nation":"CN","gem":20,"vip":{"currentPoints":9}},"interact":{"ubid":"b1"},"battles":{"gloryMedals":70},"gameSettings":{"version":3},
        "brotherhood":{"gloryMedals":5,"oppBro":{"ubid":"b2"},"members":{"x":{"memberID":"x"}}}}
        """);

    /// <summary>
    /// xUnit creates a new instance for each test case, so the queue and the list of results start
    /// out empty and no case sees the calls of another. The server time set here comes back as
    /// sendTime in the feedback request.
    /// </summary>
    public ServiceTests()
    {
        (game.d.uuid, game.d.username, game.d.password, game.d.serverTime) = ("me", "anna", "pw", 1798600000123);
        // The translation requests must carry this language as Language or lng. The line for
        // autoRegister expects clientLng=EN all the same, so that field must not follow this
        // setting.
        game.preferLng = "DE";
        // The link and the game refer to each other, and the handler below needs the game too. The
        // sessionID is expected as heartbeatInitSession, and the tempkey as the sessionKey of
        // initRTSSession.
        game.r = new RemoteDatabaseX { i = game, sessionID = "s1", tempkey = "TK" };
        game.r.socketCallbackHandler = new SocketCallbackHandler { i = game };
    }

    /// <summary>
    /// Turns "acceptMember 2 applicantID!=x : ServiceBrotherhoodOperation mode=accept … :" into the
    /// command "acceptMember", the call "2 applicantID!=x", the request, and an empty handler name.
    /// The last " :" has to stay even when no method handles the reply, because without it there is
    /// no third part and the index fails. Blank lines only group the table and are skipped.
    /// </summary>
    public static IEnumerable<object[]> Rows() =>
        from line in Services.Split('\n')
        where line != ""
        let parts = line.Split(" :")
        let command = parts[0].Split(' ', 2)
        select new object[] { command[0], command[1], parts[1].Trim(), parts[2].Trim() };

    /// <summary>
    /// This key is static and so outlives the instance; it is put back to 0 so that a value left by
    /// one test can't affect the next.
    /// </summary>
    public void Dispose() => XSONObject.memkey = 0;

    /// <summary>
    /// The steps build on each other: the calls fill the queue, the queued parameter is then
    /// encoded, and the reply comes last. The request is compared as one string, so the order of
    /// its fields counts as much as their values.
    /// </summary>
    [Theory]
    [MemberData(nameof(Rows))]
    public void Each_call_builds_the_right_request_and_its_reply_reaches_the_right_method(string command, string call, string request, string operation)
    {
        // The first piece is the expected number of queued requests, and the rest are the fields.
        // A call of just "1", as for getRank, leaves no fields, so the parameter is an empty tree
        // and the loop below does nothing. As the split is at spaces, no value in the table can
        // contain one.
        var fields = call.Split(' ')[1..];
        var parameter = Tree(fields);

        // The same call is made twice to see whether the queue takes an equal request again while
        // the first one waits. With getRank only one stays, with acceptMember both do.
        Call(command, parameter);
        Call(command, parameter);
        // The count is read from a single character, so the table can't express more than 9.
        Assert.Equal(Enumerable.Repeat(command, call[0] - '0'), game.r.cmds);
        // The queue must not hold the caller's own object, or a change the caller makes later
        // would alter a request that is still waiting. The keys are set only after the calls: the
        // static key is 0 while the link has 7, so the memKey=7 that register and autoRegister
        // expect can't come from the static one.
        Assert.NotSame(parameter, game.r.paramas[0]);
        (game.r.aeskey, game.r.memkey, XSONObject.memkey) = ("PK", 7, 0);

        // A first word without "=" is a class name, so "ServiceGetRank uuid=me" becomes
        // "serviceClass=ServiceGetRank serverName=StonevaleGeneric uuid=me". The added space gives
        // IndexOf something to find when the class name stands alone. Requests that begin with
        // another field, such as mode=arena, or that have no serverName, such as autoRegister, are
        // spelled out in the table and stay as they are.
        if (!request.Split(' ')[0].Contains('=')) request = "serviceClass=" + request.Insert((request + " ").IndexOf(' '), " serverName=StonevaleGeneric");
        Assert.Equal(request, Text(Build(command, game.r.paramas[0])));
        // Building again from the same queued parameter must give the same text, which shows that
        // encoding leaves nothing behind in it. This matters where fields are added or replaced,
        // as in normalBattle, where uuid=other becomes uuid=me.
        Assert.Equal(request, Text(Build(command, game.r.paramas[0])));

        // Leaves out one field at a time, with the others still present. For updateGem, a call
        // without gem must throw, while one without syncKey must still build a request.
        foreach (var field in fields)
        {
            var rest = Tree(fields.Except([field]));
            // An optional field that is missing has to be left out or replaced by a real value;
            // the word null anywhere in the request means that its absence was passed on.
            if (field.Contains("!=")) Assert.Throws<MissingParameterException>(() => Build(command, rest));
            else Assert.DoesNotContain("null", Text(Build(command, rest)));
        }

        // The reply names the command "another" and reports a failure. It must still arrive, with
        // cmd replaced by the name of the handling method, so neither the server's cmd nor its
        // success decides where the reply goes. Commands without a handler must add nothing to the
        // results.
        game.r.socketCallback(command + "Succeeded", new BSONObject("""{"cmd":"another","request":"failed"}"""));
        Assert.Equal(operation == "" ? [] : [$"cmd={operation} request=failed"], game.r.nonBlockingResults.Select(Text));
        // The handler is only a name in a string up to this point, so a misspelt one would pass
        // the comparison above. This lookup demands a public method on DataEngine that takes a
        // BSONObject.
        if (operation != "") Assert.NotNull(typeof(DataEngine).GetMethod(operation, [typeof(BSONObject)]));
    }

    /// <summary>
    /// The state starts with the password "pw". The reply alone has to replace it, because nothing
    /// else is set before the next request is built.
    /// </summary>
    [Fact]
    public void Once_a_guest_has_chosen_a_name_and_a_password_requests_use_that_password()
    {
        game.r.socketCallback("bindAccountSucceeded", new BSONObject("""{"request":"success","username":"ben","password":"new"}"""));
        Assert.Equal("new", Build("getRank", BSONObject.obj)["password"].str);
    }

    /// <summary>
    /// One thread keeps adding and removing 20 members under Database.gate while this one builds
    /// requests. Whenever the gate is free, only x is there, so a count from 2 to 21 means that the
    /// members were read without holding the gate. The outcome depends on timing, and the 2,000
    /// rounds give the threads many chances to meet.
    /// </summary>
    [Fact]
    public async Task No_request_counts_the_brotherhoods_members_in_the_middle_of_a_change()
    {
        var members = game.d.db["brotherhood"]["members"];
        var work = Task.Run(() =>
        {
            for (var round = 0; round < 2_000; round++)
                lock (Database.gate)
                {
                    // Additions and removals share one lock, so the members m0 to m19 are never
                    // there once it is released. With two separate locks, a correct reader could
                    // count 21 and fail the test.
                    for (var id = 0; id < 20; id++) members.SetField("m" + id, new XSONObject($$"""{"memberID":"m{{id}}","gloryMedals":{{id}}}"""));
                    for (var id = 0; id < 20; id++) members.RemoveField("m" + id);
                }
        });
        while (!work.IsCompleted) Assert.Equal(1, Build("getRandomBrotherhoodMemberMatch", BSONObject.obj)["memberCount"].n);
        // The loop also ends when the writer has failed, since a faulted task counts as completed.
        // Awaiting it rethrows that exception instead of letting the test pass.
        await work;
    }

    /// <summary>All commands that the game can send.</summary>
    internal static IEnumerable<string> Commands { get; } =
        [.. typeof(SocketCallbackHandler).GetMethods().Select(static method => method.Name).Where(static name => name.EndsWith("EncodeRequest")).Select(static name => name[..^13])];

    /// <summary>
    /// A new method ending in "EncodeRequest" on SocketCallbackHandler makes this fail until its
    /// command has a line in Services or a place in the list below. The command is the method's
    /// name without these 13 letters.
    /// </summary>
    [Fact]
    public void Every_command_is_tested_here_or_in_the_tests_of_the_handshake_and_the_heartbeat()
    {
        string[] others = ["pelmo", "handshake", "buildtrust", "secureTunnelTest", "getKeys", "getFile", "heartbeat", "heartbeatInit"];

        // Except compares sets of names, so the three lines for uploadSyncData count as one
        // command.
        var untried = Commands.Except(others).Except(Rows().Select(row => (string)row[0])).ToList();

        Assert.True(untried.Count == 0, $"These commands have no line in {nameof(Services)}: {string.Join(", ", untried)}");
    }

    /// <summary>
    /// Some of the link's methods take an XSONObject and others a BSONObject, so the parameter is
    /// converted to what the method declares. A command's method must have at least one parameter,
    /// even if it needs no data, and must not be overloaded, as GetMethod throws when a name is
    /// ambiguous.
    /// </summary>
    private void Call(string command, BSONObject parameter)
    {
        var method = typeof(RemoteDatabaseX).GetMethod(command);
        method.Invoke(game.r, [method.GetParameters()[0].ParameterType == typeof(XSONObject) ? parameter.ToXSONObject() : parameter]);
    }

    /// <summary>
    /// Goes past the queue, so a test can encode a parameter that was never queued, such as one
    /// that lacks a field.
    /// </summary>
    private BSONObject Build(string command, BSONObject parameter) => game.r.socketEncode(command + "EncodeRequest", parameter);

    /// <summary>
    /// Makes a parameter from the table's notation. It counts on BSONObject.obj giving a new empty
    /// tree at each read, as a shared one would still contain the field that a test has left out.
    /// </summary>
    private static BSONObject Tree(IEnumerable<string> fields)
    {
        var tree = BSONObject.obj;
        foreach (var field in fields)
        {
            // Only the first "=" separates, and the mark for required fields is dropped:
            // "lostMoney!=5000000000" gives the name lostMoney and the value 5000000000.
            var (name, value) = (field.Split('=')[0].TrimEnd('!'), field[(field.IndexOf('=') + 1)..]);
            // Booleans, whole numbers, objects and lists are parsed, and the rest becomes a
            // string. The check uses long because 5000000000 doesn't fit in an int. A string made
            // only of digits can't be written in the table, since it would turn into a number.
            var plain = value is "true" or "false" || long.TryParse(value, out _) || value is ['{' or '[', ..];
            tree.SetField(name, plain ? new BSONObject(value) : BSONObject.StringObject(value));
        }
        return tree;
    }

    /// <summary>
    /// Writes the fields in the tree's own order, with strings unquoted so that the table stays
    /// readable. The string "1" and the number 1 therefore look the same here, and a comparison
    /// can't tell them apart. Nested trees appear as their own text, like battleFinale={"stars":3}.
    /// </summary>
    private static string Text(BSONObject tree) =>
        string.Join(' ', tree.keys.Select(name => name + "=" + (tree[name].IsString ? tree[name].str : tree[name].ToString())));
}
