using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>A game with a small player database. The test acts as its server, and answers its heartbeats.</summary>
public sealed class SyncedGame : DataEngine, IDisposable
{
    public const long Start = 1_798_600_000_000;

    /// <summary>A link that only queues its commands and never sends them to a server.</summary>
    public sealed class Queue : RemoteDatabaseX
    {
        public readonly List<BSONObject> Sent = [];
        public readonly List<string> Confirmed = [];
        public Exception Failure;

        public override void heartbeat(BSONObject par) => Take(par, base.heartbeat);

        public override void heartbeatInit(BSONObject par) => Take(par, base.heartbeatInit);

        public override void confirmMessage(BSONObject par) => Confirmed.AddRange(par.list.Select(id => id.str));

        /// <summary>Removes the commands from the queue, as if their replies had arrived.</summary>
        public void Answer() => cmds.Clear();

        private void Take(BSONObject par, Action<BSONObject> queue)
        {
            if (Failure != null) throw Failure;
            queue(par);
            Sent.Add(new BSONObject(par.ToString()));
        }
    }

    public readonly List<(string Category, long Value)> Events = [];
    public readonly List<string> Shown = [];
    public int Saves;

    /// <summary>
    /// Whether this game sets the key that masks numbers in memory. The whole process shares the key, so a game leaves it alone if another has set it.
    /// </summary>
    private readonly bool masked = XSONObject.memkey == 0;

    public SyncedGame(string ubid = "", string brotherhood = "{}")
    {
        if (masked) XSONObject.memkey = 0x5DEECE66D1234567;
        XSONObject.initWriteSignals();
        r = new Queue { i = this };
        u = new UIEngine { ctlNoticeSystem = new CtlNoticeSystem(), ctlBroWantedUI = new CtlBroWantedUI() };
        d = new Database { i = this, uuid = "me", username = "anna", password = "secret", serverTime = Start };
        d.db = new BSONObject(Database(ubid, brotherhood)).ToXSONObject();
        d.db.path = "$";
        clientLng = preferLng = "EN";
        sync = new Sync();
        sync.initSync(this);
    }

    public Queue Link => (Queue)r;

    /// <summary>What the last heartbeat said about the player.</summary>
    public BSONObject Told => Link.Sent[^1]["playerData"];

    /// <summary>The node at a dotted path of the database.</summary>
    public XSONObject At(string path) => path.Split('.').Aggregate(d.db, (node, name) => node?[name]);

    public long Number(string path) => At(path).GetNumber();

    /// <summary>Queues a heartbeat, removes it as if it had been answered, and returns what it said about the player.</summary>
    public BSONObject Heartbeat()
    {
        sync.heartbeatThread();
        Link.Answer();
        return Told;
    }

    /// <summary>Applies the reply to a heartbeat.</summary>
    /// <param name="update">Fields of its "playerUpdate", which replace or extend the usual ones.</param>
    /// <param name="beside">Fields of the reply itself, with a comma before each.</param>
    public void Reply(string update = "", string beside = "")
    {
        var standard = new BSONObject("{\"serverTime\":" + Start + ",\"battles\":{\"gloryMedals\":7},\"newBattles\":[],\"newFriendRequest\":false,\"newFriendGift\":false,\"newMsg\":false}");
        var changes = new BSONObject("{" + update + "}");
        if (changes.IsObject)
            foreach (var name in changes.keys) standard.SetField(name, changes[name]);
        sync.heartbeatCallbackThread(new BSONObject("{\"request\":\"success\",\"playerUpdate\":" + standard + beside + "}"));
    }

    public override void analysisEvent(string eventCategory, string eventAction, string eventLabel, long value) => Events.Add((eventCategory, value));
    public override void showErrorInfo(BSONObject result) => Shown.Add(result["failReason"]?.str);
    public override void ExceptionHandler(Exception exception) => Shown.Add(exception.GetType().Name);

    public override void syncLocalDBThread()
    {
        Saves++;
        base.syncLocalDBThread();
    }

    public void Dispose()
    {
        if (masked) XSONObject.memkey = 0;
    }

    private static string Database(string ubid, string brotherhood) => """
        {"playerInfo":{"prestige":800,"prestigeLv":0,"support":0,"maxPopulation":100,"currentPopulation":10,"militaryReduce":30,
          "money":{"curPoints":300,"maxPoints":50000},"material":{"curPoints":16777217,"maxPoints":50000000},"timeSand":{"curPoints":5,"maxPoints":1000},
          "civilizationRes":{"curPoints":0,"maxPoints":1000},"activeNationToken":"","lastServerTime":START,"councilTributeUntil":0,"gem":100,
          "dailyNoticeUntil":0,"notice":{},"tutorialFinished":true,"matchBattleCount":12,"campaignBattleCount":0,"broBattleCount":0,"wwBattleCount":0,
          "lngVersions":{"ENVersion":1,"DEVersion":2,"FRVersion":3},"serverTime":START,"createTime":START,"king":{"chests":1},"items":{"box1":0,"box2":0},
          "pvpData":{"currentStamina":9,"usedStamina":0},"syncKeys":{}},
         "interact":{"ubid":"UBID","invited":0,"kingCoin":1,"sendTrops":2,"usedCoin":3,"friendRequests":{"f1":"old"},"friendGifts":{"g1":{"n":1}},"messages":[]},
         "units":{"lightInfantry":{"own":10},"heavyInfantry":{"own":10},"cavalry":{"own":30},"longRange":{"own":0},"airForce":{"own":0},"navy":{"own":0},
          "broArmy":{"own":10}},
         "bet":{},"scrolls":{"upgrading":false,"harvestTime":0,"harvestScrollType":"","harvestScrollID":"","harvestScrollLv":0,"fallbackScrollLv":0,
          "scroll1":{"lv1Count":1},"scroll2":{"lv1Count":2}},"brotherhood":BRO,"campaigns":{},"tasks":{"task1":{"done":0}},"strategies":{},"citiesCache":{},
         "intel":{},"compoundScrolls":{"compoundScroll1":{"lv1Count":4}},"missions":{},"gameSettings":{"version":1},
         "buildings":{"palaceLv":1,"buildingCount":1},"councils":{},
         "battles":{"gloryMedals":5,"matchBattling":true,"matchBattlingTime":1,"matchBattlingUntil":2,"battleCount":3,"attackReports":["a"],"defenseReports":[]},
         "items":{"item1":{"count":1}},"buff":{},"civilizations":{},
         "Strategies":{},"CompoundScrolls":{},"Civilizations":{},"Tasks":{},"Units":{},"Campaigns":{},"Scrolls":{},"Buildings":{}}
        """.Replace("START", Start.ToString()).Replace("UBID", ubid).Replace("BRO", brotherhood);
}
