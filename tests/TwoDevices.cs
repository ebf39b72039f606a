using System.Numerics;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// One account that plays on two devices alternately, by the game's own rules and on a real server. What it owns is counted all the time. If something
/// is missing or doubled when the city opens again, that is a fault.
/// </summary>
public sealed class TwoDevices : IDisposable
{
    private const long Hour = 3_600_000, Month = 30 * 24 * Hour;
    private const long LongestBatch = 4 * Hour + 1000;
    private const int MailGems = 10, HiddenGems = 7;

    /// <summary>How many items a gift to the brotherhood consists of, and how many points it earns there.</summary>
    private const int GivenItems = 5, GiftPoints = 5000;

    /// <summary>The price of each purchase, in gems.</summary>
    private const int Price = 3;

    private readonly TestServer server;
    private readonly TemporaryFolder[] devices = [new(), new()];
    private readonly Random random;
    private readonly HashSet<string> booked = [];

    private string id, name, password;
    private TestClient client;
    private readonly long begun;

    /// <param name="disk">The folder that stores the world, on a small disk that the test may fill up. If it is null, a full disk is only simulated.</param>
    /// <param name="seed">A different seed gives different sessions.</param>
    public TwoDevices(string disk = null, int seed = 1)
    {
        random = new Random(seed);
        server = new TestServer(disk) { Now = TestTime.Now, HasOwnDisk = disk is not null };
        begun = server.World.Now;
        Log.Sink = static (_, _) => { };
    }

    /// <summary>Whether the code of each deed saves its own changes and marks them for the upload. Otherwise, the automatic saves must be enough.</summary>
    public bool AllowsManualSync { get; init; } = true;

    /// <summary>Whether the server's disk is full for a while in each session, so that the server can't store anything.</summary>
    public bool DiskFills { get; init; }

    /// <summary>Whether the clock of the server's machine sometimes jumps a month ahead, and later back again.</summary>
    public bool ClockJumps { get; init; }

    /// <summary>How many gems the account should have now, including those that wait in its mail.</summary>
    private long gems;

    /// <summary>How many gems the player has paid. The next device may not know what he paid just before a sudden end.</summary>
    private long spent;

    /// <summary>The gems and VIP points of letters that the player never sees, by the letters' ids. Such letters may come at any time.</summary>
    private readonly Dictionary<string, (long Gems, long VIPPoints)> hiddenRewards = [];

    /// <summary>How many light infantrymen the brotherhood should have, including those that it has lent.</summary>
    private long lendable = 5000;

    /// <summary>The type of the soldiers who march to cities that can't be attacked yet, so the server sends them home. The player trains none of them.</summary>
    private const string Travellers = "airForce";
    private long travellers = 40;

    /// <summary>What the account owned at several moments just before the last session ended, and when that session ended.</summary>
    private readonly List<State> moments = [];
    private long end;
    private bool isAhead;
    private int last;

    /// <summary>What was lost or doubled, and in which session.</summary>
    public List<string> Faults { get; } = [];

    /// <summary>For each session that ended suddenly, how many milliseconds of play were missing on the next device.</summary>
    public List<long> Lost { get; } = [];

    /// <summary>How often each thing was done.</summary>
    public SortedDictionary<string, int> Deeds { get; } = [];

    public int Sessions { get; private set; }

    /// <summary>How many changes the server has refused because its disk was full.</summary>
    public int Refused => server.World.Store.Faults.OfFullDisk;

    /// <summary>The days that have passed in the world.</summary>
    public double Days => (server.World.Now - begun) / (24.0 * Hour);

    private DataEngine game => client.Game;
    private XSONObject db => game.d.db;

    public void Dispose()
    {
        server.Dispose();
        foreach (var device in devices) device.Dispose();
    }

    /// <summary>
    /// Plays a number of sessions, usually on the device that wasn't used last. Two sessions in five end in the middle of play, as if the program had been
    /// killed.
    /// </summary>
    public void Play(int sessions, double minutes)
    {
        for (; sessions > 0; sessions--)
        {
            var device = random.Next(5) == 0 ? last : 1 - last;
            Session(device, minutes, isCut: random.Next(5) < 2);
            // A bank takes four hours to print a batch of money. The pause is sometimes shorter than that, and sometimes longer.
            server.Now += random.Next(3) * random.Next(180) * 60_000L;
        }
    }

    private void Session(int device, double minutes, bool isCut)
    {
        Sessions++;
        using (client = new TestClient(server: server, data: devices[device].Path))
        {
            game.allowManualSync = AllowsManualSync;
            Enter();
            last = device;
            if (moments.Count > 0) Find(Look());

            Write();
            // Makes sure that there is enough to give.
            db["items"]["item1"].SetField("count", 90);
            using (var player = new Newcomer(client))
                for (var step = 0; step < 3; step++)
                {
                    if (ClockJumps) JumpClock();
                    if (DiskFills && step == Sessions % 3) PlayOnFullDisk(minutes / 3);
                    player.Play(minutes / 3);
                    // The player may still be holding a new building, because a full city has no space for it.
                    client.UI.cancelPlacing();
                    CountLoot();
                    if (step == 0) Print();
                    if (step == 1)
                    {
                        Move();
                        Borrow();
                    }
                    if (step == 2) Give();
                    Buy();
                    March();
                    client.Beat();
                    ReadMail();
                }
            // These letters give the player something to claim until the very end.
            Write();
            client.Beat();
            client.Beat();
            CheckWaits();
            CheckGems();
            CheckBrotherhood();
            CheckArmies();
            moments.Clear();
            hiddenRewards.Clear();
            if (isCut)
            {
                Count("sudden ends");
                PlayOn();
            }
            else
            {
                // Sometimes the player quits the game in the middle of a battle. Then the next device applies the battle's losses and loot.
                using (var player = new Newcomer(client) { BattleTime = 2 })
                    if (random.Next(2) == 0 && player.Fight() is not null) Count("battles abandoned");
                game.Run(game.quitGame());
                client.Until(() => client.Platform.QuitAsked, 30);
                CheckUpload();
            }
            Remember();
            end = game.d.serverTime;
        }
        if (random.Next(3) == 0) Raid();
    }

    /// <summary>Does a few more things before the session ends suddenly, and remembers after each frame what the account owns.</summary>
    private void PlayOn()
    {
        using var player = new Newcomer(client);
        Remember();
        for (var deeds = random.Next(6); deeds > 0; deeds--)
        {
            switch (random.Next(8))
            {
                case 0: Print(); break;
                case 1: Move(); break;
                case 2: ReadMail(); break;
                case 3: player.Act(); break;
                case 4: Give(); break;
                case 5: Borrow(); break;
                case 6: March(); break;
                case 7: Buy(); break;
            }
            PassFrames();
        }
        Move();
        PassFrames();
        CountLoot();
        CountPrizes();
    }

    /// <summary>Plays while the server's disk is full. The server gets the changes when its disk has free space again.</summary>
    private void PlayOnFullDisk(double minutes)
    {
        server.DiskIsFull = true;
        var before = Refused;
        // On a busy machine, it may take longer until the server has refused something.
        using (var player = new Newcomer(client) { Fights = false })
            for (var parts = 0; parts < 5 && Refused == before; parts++) player.Play(minutes);
        server.DiskIsFull = false;
        Count("full disks");
    }

    private void JumpClock()
    {
        if (random.Next(3) > 0) return;
        // Letters are thrown away after two days. So before the clock jumps, the game gets all letters that are still on their way, and claims their rewards.
        client.Beat();
        ReadMail(isThorough: true);
        // A clock that is merely set right again doesn't move the world's time.
        server.Now = (isAhead = !isAhead) ? server.World.Now + Month : server.Now - Month - random.Next(2) * Hour;
        client.Beat();
        CheckWaits();
        Count("jumps of the clock");
    }

    private void PassFrames()
    {
        Remember();
        // Half of the time, the player hurries.
        for (var frames = random.Next(random.Next(2) == 0 ? 45 : 4); frames > 0; frames--)
        {
            client.Advance(Clock.FrameLength);
            Remember();
        }
    }

    private void Remember() => moments.Add(Look());

    private State Look()
    {
        NoteHiddenRewards();
        return new State(game, hiddenRewards) { Spent = spent };
    }

    /// <summary>Notes the player's hidden rewards. The server forgets each one as soon as an upload contains it, so call this often.</summary>
    private void NoteHiddenRewards() => server.World.Do(() =>
    {
        foreach (var letter in new[] { "messages", "paid" }.SelectMany(kind => server.World.Store.Find("mail", id)?[kind]?.list ?? []))
            if (letter.HasField("hide") && letter["rewards"] is { } rewards) hiddenRewards[letter.Text("umid")] = (rewards.Long("gem"), rewards.Long("vipPoints"));
    });

    /// <summary>While nobody plays, an attack costs the player some soldiers. Whichever device comes next has to deduct them.</summary>
    private void Raid()
    {
        if (moments.Exists(state => state.Soldiers[0] < 2)) return;
        server.World.Do(() => server.World.Players.Find(id).Report(new BSONObject(
            $$$"""{"urid":"{{{Guid.NewGuid()}}}","mode":"normal","oppLootMoney":0,"oppLootMaterial":0,"oppLootCivRes":0,"defenderUnitsLost":{"{{{Names.Units[0]}}}":2}}""")));
        foreach (var state in moments) state.Soldiers[0] -= 2;
        Count("raids");
    }

    private void Enter()
    {
        if (id is null)
        {
            client.PlayAsGuest();
            (id, name, password, gems) = (game.d.uuid, game.d.username, game.d.password, db.Long("playerInfo", "gem"));
        }
        else if (!File.Exists(Path.Combine(client.Platform.DataFolder, "auth.db")))
        {
            client.LogIn(name, password);
        }
        client.Until(() =>
        {
            NoteHiddenRewards();
            return client.UI.initFinished && client.UI.sceneLoaded;
        }, 60);
        if (moments.Count > 0 || game.isPlayerInBrotherhood()) return;
        var material = db["playerInfo"]["material"].Long("curPoints");
        game.createBrotherhood("Oak", "bro1", game.getPlayerNation(), "");
        client.Until(() => game.getUBID() != "", 60);
        // Founding a brotherhood takes all of a newcomer's material. He gets it back here, because he needs it for his city.
        db["playerInfo"]["material"].SetField("curPoints", material);
        server.World.Do(() =>
        {
            Brotherhood["units"]["lightInfantry"].SetField("own", lendable);
            server.World.Store.Keep("brotherhoods", game.getUBID(), Brotherhood);
        });
    }

    private BSONObject Brotherhood => server.World.Store.Find("brotherhoods", game.getUBID());

    /// <summary>Sends the player two letters with rewards, one of them hidden, and makes his next regular gift due. Also protects him from attacks.</summary>
    private void Write() => server.World.Do(() =>
    {
        var player = server.World.Players.Find(id);
        player["battles"].SetField("protectUntil", server.World.Now + 3 * Month);
        player["playerInfo"].SetField("treasureNext", 0);
        player.Keep("battles");
        player.Keep("playerInfo");
        player.Send(new BSONObject($$$"""{"msgType":"Gift","title":"a","content":"b","rewards":{"gem":{{{MailGems}}},"vipPoints":1}}"""));
        player.Send(new BSONObject($$$"""{"hide":1,"rewards":{"gem":{{{HiddenGems}}}}}"""));
        gems += MailGems + HiddenGems;
    });

    private void Print()
    {
        foreach (var item in client.UI.buildingUIRoot.Children.Where(item => item.Get<Bank>() is { b: true }).ToList())
        {
            client.UI.activeBuildingObj = item;
            new SceneObject(client.Stage, "print", client.UI.root).Add<BtnBuildingPrint>().OnPointerDown(client.Stage.Pointer.Event);
            Count("batches begun");
        }
    }

    private void Move()
    {
        if (client.UI.buildingUIRoot.Children.Select(item => item.Get<CtlBuildingAnimation>()).FirstOrDefault(item => item is { buildType: "Camp" }) is not { } building) return;
        building.keptdowntime = 99;
        building.checkMove();
        building.Object.Position = client.UI.ctlBackLayer.keepOnLand(building.Object.Position + new Vector3(random.Next(-60, 60), random.Next(-60, 60), 0), building.Object.Size);
        client.Advance(0.1);
        client.UI.temp.GetInChildren<BtnYes>().OnPointerDown(client.Stage.Pointer.Event);
        client.UI.cancelPlacing();
        Count("moves");
    }

    /// <summary>Claims the rewards of some letters or, if thorough, of all. Then deletes some letters whose rewards have been claimed.</summary>
    private void ReadMail(bool isThorough = false)
    {
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(0.1);
        CountPrizes();
        foreach (var row in client.UI.ctlMessageUI.messageItemList.Where(row => row.Object.Active).ToList())
            if ((isThorough || random.Next(2) == 0) && game.getMessageByIndex(row.index) is { } message && message.HasField("rewards") && !message.Flag("rewardClaimed"))
            {
                row.claimRewards();
                row.claimRewards();
                if (client.Shows("roomUI")) client.UI.ctlRoomUI.confirm();
                Count("claims");
            }
        foreach (var message in game.getAllMessages().list.Where(message => message.Flag("rewardClaimed")).ToList())
            if (random.Next(2) == 0 && game.deleteMessageByUMID(message.Text("umid"))) Count("deletions");
        client.UI.unsetPopupUI();
    }

    /// <summary>
    /// Gives the brotherhood some items. Holds <see cref="Database.gate"/>, as each frame does, so that no heartbeat uploads only a part of the changes.
    /// </summary>
    private void Give()
    {
        lock (Database.gate) game.donateToBrotherhood(new XSONObject($$$"""{"resource":{},"scroll":{},"compoundScroll":{},"item":{"item1":{{{GivenItems}}}}}"""));
        Count("gifts");
    }

    /// <summary>The total amount in all orders of one kind that the server hasn't answered yet.</summary>
    private static long Ordered(XSONObject db, string command, params string[] amount) =>
        db["playerInfo"]["orders"].list.Where(order => order.Text("command") == command).Sum(order => Math.Abs(order.Long(amount)));

    /// <summary>The number of gifts that are still on their way. Each of them has earned the player one coin, so this counts the coins.</summary>
    private static long WaitingGifts(XSONObject db) => Ordered(db, nameof(RemoteDatabaseX.donateToBrotherhood), "takes", "broCoin");

    private void Buy()
    {
        lock (Database.gate)
        {
            game.gemUsageInfo = new XSONObject($$$"""{"mode":"buyScrollMaterial","price":{{{Price}}},"item1ID":"item2","item1Number":1}""");
            if (!game.doGemUsage()) return;
        }
        spent += Price;
        gems -= Price;
        Count("purchases");
    }

    private void Borrow()
    {
        if (db.Int("units", "broArmy", "own") > 0 || db.Int("playerInfo", "maxPopulation") < 10) return;
        lock (Database.gate) game.borrowBroUnits("lightInfantry", 2, 2);
        Count("loans");
    }

    private void March()
    {
        lock (Database.gate)
            if (game.cityXSON.Count > 0 && game.tsLocationPointer is not null && game.MarchInVain(Travellers, 3)) Count("armies");
    }

    /// <summary>Checks that no work has more time left than it takes in total, whatever the clock did.</summary>
    private void CheckWaits()
    {
        foreach (var record in Enumerable.Range(1, db.Int("buildings", "buildingCount")).Select(id => db["buildings"][id.ToString()]).Where(record => record is not null))
        {
            var work = record.Flag("upgrading") ? (record.Long("upgradeUntil") - game.d.serverTime) / 1000.0 : 0;
            // The limit is the time without bonuses, because a bonus that speeds up such work may have come only after this work began.
            if (work > db.Long("Buildings", record.Text("type"), "lv" + (record.Int("lv") + 1), "buildTime") + 1) Fault($"a {record.Text("type")} takes {work:0} s more");
            if (record.Long("harvestTime") - game.d.serverTime > LongestBatch) Fault($"a batch is ready in {(record.Long("harvestTime") - game.d.serverTime) / 1000} s");
        }
    }

    /// <summary>Checks that all soldiers who were sent to closed cities are back, and replaces those who fell in other battles.</summary>
    private void CheckArmies()
    {
        var home = db.Long("units", Travellers, "own");
        if (Sessions > 1 && home != travellers) Fault($"{home} soldiers are back, of {travellers}");
        db["units"][Travellers].Set(("own", travellers = 40), ("atk", 100), ("health", 200));
        client.Beat();
    }

    /// <summary>Checks that all gifts have reached the brotherhood, and that no borrowed soldier is missing or counted twice.</summary>
    private void CheckBrotherhood()
    {
        var (points, left) = server.World.Do(() => (Brotherhood["members"][id]["totalContribution"].n, Brotherhood["units"]["lightInfantry"]["own"].n));
        var (gifts, coins, lent) = (db.Long("playerInfo", "broDonation"), db.Long("playerInfo", "broCoin"), db.Long("units", "broArmy", "own"));
        if (points != gifts * GiftPoints || coins != gifts + WaitingGifts(db)) Fault($"{gifts} gifts brought {points} points and {coins} coins");
        if (left + lent != lendable) Fault($"{lent} soldiers are lent and {left} left, of {lendable}");
        // The borrowed soldiers fall in a battle, so that the player can borrow again.
        server.Attack(id);
        db["units"].SetField("broArmy", XSONObject.obj);
        lendable = left;
        client.Beat();
    }

    private void CountLoot()
    {
        foreach (var report in game.getAllAttackReports().list)
        {
            if (!report.Flag("handled") || !booked.Add(report.Text("urid"))) continue;
            gems += report.Long("oppLootGem");
            travellers -= report.Long("unitsLost", Travellers);
            if (report.At("broUnitsLost") is { IsArray: true, Count: > 0 } fallen) lendable -= fallen[0].Long();
            Count("battles");
        }
    }

    /// <summary>Counts the gems in letters that the world itself writes, such as those for a place in a mission's ranks.</summary>
    private void CountPrizes()
    {
        foreach (var message in game.getAllMessages().list)
            if (message.Text("msgType") != "Gift" && booked.Add(message.Text("umid")))
                gems += message.Text("msgType") == "GemGift" ? long.Parse(message.Text("gem")) : message.Long("rewards", "gem");
    }

    private void CheckGems()
    {
        CountPrizes();
        var waiting = game.getAllMessages().list.Where(message => !message.Flag("rewardClaimed")).Sum(message => message.Long("rewards", "gem"));
        if (db.Long("playerInfo", "gem") + waiting != gems) Fault($"{db.Long("playerInfo", "gem")} gems and {waiting} in the mail, not {gems}");
        gems = db.Long("playerInfo", "gem") + waiting;
    }

    /// <summary>Checks that everything is as it was at one moment within the last second before the end.</summary>
    private void Find(State now)
    {
        var at = moments.FindLastIndex(state => !Differences(state, now).Any());
        if (at < 0)
        {
            var closest = moments.MinBy(state => Differences(state, now).Count());
            Fault($"the city opened in a state that it never had; compared with {end - closest.Time} ms before the end, {string.Join(", ", Differences(closest, now))}");
            return;
        }
        gems += spent - moments[at].Spent;
        spent = moments[at].Spent;
        var lost = at == moments.Count - 1 ? 0 : end - moments[at + 1].Time;
        if (moments.Count > 1) Lost.Add(lost);
        if (lost >= 1000) Fault($"{lost} ms lost: {string.Join(", ", Differences(moments[^1], now))}");
    }

    private static IEnumerable<string> Differences(State before, State now)
    {
        // Each day begins with one new VIP point.
        if (now.VIPPoints != before.VIPPoints + (now.DayEnds == before.DayEnds ? 0 : 1)) yield return $"{before.VIPPoints} VIP points have become {now.VIPPoints}";
        if (!before.Soldiers.SequenceEqual(now.Soldiers)) yield return $"soldiers {string.Join(' ', before.Soldiers)} have become {string.Join(' ', now.Soldiers)}";
        foreach (var (part, value) in before.Parts)
            if (now.Parts[part] != value) yield return $"{part} {value} has become {now.Parts[part]}";
        foreach (var (resource, (amount, most, income, due)) in before.Stocks)
        {
            // The lower limit uses the old size of the treasury or warehouse, because it may have been full before a larger one was finished.
            var (minutes, mostNow) = ((now.Time - before.Time) / 60_000.0, now.Stocks[resource].Most);
            var least = Math.Min(most, amount + income * (minutes - 2) + due(now.Time));
            // A policy of the council may have begun or ended in the meantime, so the higher of the two bonuses counts.
            var highest = Math.Min(mostNow, amount + income * Math.Max(before.Bonus[resource], now.Bonus[resource]) * (minutes + 2) + due(now.Time));
            var held = Math.Min(mostNow, now.Stocks[resource].Amount + now.Stocks[resource].Due(before.Time));
            if (held < least - 1 || held > highest + 1) yield return $"{held} {resource}, not {least:0} to {highest:0}";
        }
    }

    /// <summary>Checks that the server has all changes that the device has made.</summary>
    private void CheckUpload() => server.World.Do(() =>
    {
        var player = server.World.Players.Find(id);
        // If a battle ended after the last heartbeat, its losses and loot are applied only on the next device.
        if (game.getAllAttackReports().list.Any(report => report.Flag("handled") && !player["playerInfo"]["syncKeys"].HasField(report.Text("urid")))) return;
        // If a building was finished after the last heartbeat, the next device finishes it, too. So everything that a new level changes is left out.
        var work = player["buildings"].keys.Select(key => player["buildings"][key]).Where(record => record.HasField("upgradeUntil"));
        string[] grown = work.Any(record => record["upgrading"].b && record["upgradeUntil"].n <= game.d.serverTime)
            ? ["buildings", "units", "tasks", "prestige", "prestigeLv", "palaceLv", "maxPopulation"] : [];
        foreach (var part in new[] { "buildings", "units", "items", "scrolls", "compoundScrolls", "tasks", "strategies", "intel", "buff", "missions", "bet", "civilizations" }.Except(grown))
            Check(part, player[part], db[part]);
        // Income goes on for a moment after the last heartbeat, and the server doesn't store "militaryPower" as a device reports it.
        foreach (var field in db["playerInfo"].keys.Except(["money", "material", "timeSand", "civilizationRes", "serverTime", "lastServerTime", "nextFullHearbeat", "syncKeys", "militaryPower",
            "uuid", "username", "password", "permKey", "memKey", "isAuto", "nation", "location", "createTime", .. grown]))
            Check(field, player["playerInfo"][field], db["playerInfo"][field]);
    });

    private void Check(string part, BSONObject known, XSONObject held)
    {
        var (there, here) = (text(known), text(held.ToBSONObject()));
        if (there != here) Fault($"{part} not uploaded: {Difference(there, here)}");

        // Each device works out for itself which scrolls the soldiers have unlocked.
        static string text(BSONObject tree) => tree?.ToString().Replace("\"scrollStatus\":1", "\"scrollStatus\":0") ?? "";
    }

    private static string Difference(string known, string mine)
    {
        var at = known.Zip(mine).TakeWhile(pair => pair.First == pair.Second).Count();
        return $"the server has …{known[Math.Max(0, at - 60)..Math.Min(known.Length, at + 140)]}…, the device …{mine[Math.Max(0, at - 60)..Math.Min(mine.Length, at + 140)]}…";
    }

    private void Fault(string text) => Faults.Add($"session {Sessions}, device {last}: {text}");

    private void Count(string deed) => Deeds[deed] = Deeds.GetValueOrDefault(deed) + 1;

    /// <summary>What the account owns at one moment.</summary>
    private sealed class State
    {
        public State(DataEngine game, Dictionary<string, (long Gems, long VIPPoints)> hiddenRewards)
        {
            var db = game.d.db;
            Time = game.d.serverTime;
            // A battle's losses and loot count from its end, even if the device hasn't applied them yet.
            var pending = db["battles"]["attackReports"].list.Where(report => !report.Flag("handled")).ToList();
            Soldiers = [.. Names.Units.Where(static unit => unit != Travellers).Select(unit => db.Long("units", unit, "own") - pending.Sum(report => report.Long("unitsLost", unit)))];
            var buildings = Enumerable.Range(1, db.Int("buildings", "buildingCount")).Select(id => db["buildings"][id.ToString()]).Where(record => record is not null).ToList();
            // A building that is being upgraded already counts with its new level, because it may be finished when the city opens again.
            Parts["buildings"] = string.Join(' ', buildings.Select(record => $"{record.Text("type")}{record.Int("lv") + (record.Flag("upgrading") ? 1 : 0)}@{record.Int("x")},{record.Int("y")}"));
            var taken = hiddenRewards.Where(letter => db["playerInfo"]["syncKeys"].HasField(letter.Key) || game.ramSynckeys.HasField(letter.Key)).Select(static letter => letter.Value).ToList();
            // A player whose soldiers reach a closed city gets back what the march cost, so those gems still count as his.
            Parts["gems"] = (db.Long("playerInfo", "gem") + Ordered(db, nameof(RemoteDatabaseX.uploadCityBattleDetails), "takes", "gem")
                + pending.Sum(static report => report.Long("oppLootGem")) - taken.Sum(static reward => reward.Gems)).ToString();
            (VIPPoints, DayEnds) = (game.getVIPPoints() - taken.Sum(static reward => reward.VIPPoints), db.Long("playerInfo", "dailyNoticeUntil"));
            Parts["gifts"] = $"{db.Long("playerInfo", "broDonation") + WaitingGifts(db)} for {db.Long("playerInfo", "broCoin")} coins";
            Parts["loan"] = (db.Long("units", "broArmy", "own") + Ordered(db, nameof(RemoteDatabaseX.brotherhoodBorrowUnits), "request", "amount")
                - pending.Sum(report => report.At("broUnitsLost") is { IsArray: true, Count: > 0 } fallen ? fallen[0].Long() : 0)).ToString();
            Parts["items"] = Counts("items", "count", "lootItems");
            Parts["scrolls"] = Counts("scrolls", "lv1Count", "lootScrolls");
            Parts["king's slots"] = string.Join(' ', new[] { "policy", "equipment" }.Select(type => db["playerInfo"]["king"][type]).SelectMany(kind => kind["slotData"].list
                .Where(slot => slot.str != "").Select(slot => slot.str + (kind.Int(slot.str, "mainLv") + (kind.Text("harvestID") == slot.str ? 1 : 0)))));
            var batches = buildings.Where(record => record.Long("harvestTime") > 0).Select(record => (Ready: record.Long("harvestTime"), Money: record.Long("harvestMoney"))).ToList();
            var streak = db.Long("gameSettings", "vip", "streak" + Math.Min(db.Int("playerInfo", "vip", "matchWinStreak") + 1, game.getVIPStreakMax()));
            var bonus = pending.Exists(report => report.Text("mode") == "normal" && report.Int("stars") > 0) ? streak * game.getCurrentMoneyProduction() : 0;
            (Bonus["money"], Bonus["material"]) = (1 + game.bm.getMoneyProductBuff(), 1 + game.bm.getMaterialProductBuff());
            Stocks["money"] = Stock("money", "Bank", when => bonus + batches.Sum(batch => batch.Ready <= when ? batch.Money : 0));
            Stocks["material"] = Stock("material", "Factory", _ => 0);

            string Counts(string section, string count, string loot) => string.Join(' ', db[section].keys.Where(id => db[section][id].IsObject)
                .Select(id => db.Long(section, id, count) + pending.Sum(report => report.At(loot)?.list.Count(found => found.str == id) ?? 0)));

            (long, long, double, Func<long, long>) Stock(string resource, string type, Func<long, long> due) =>
                (db.Long("playerInfo", resource, "curPoints") + pending.Sum(report => report.Long($"oppLoot{char.ToUpperInvariant(resource[0])}{resource[1..]}WithReward")), db.Long("playerInfo", resource, "maxPoints"),
                    buildings.Where(record => record.Text("type") == type).Sum(record => db.Long("Buildings", type, "lv" + record.Int("lv"), "auto")), due);
        }

        public long Time { get; }
        public long Spent { get; init; }
        public long VIPPoints { get; }
        public long DayEnds { get; }
        public long[] Soldiers { get; }
        public Dictionary<string, string> Parts { get; } = [];

        /// <summary>The factor by which bonuses raise the income of the buildings.</summary>
        public Dictionary<string, double> Bonus { get; } = [];

        public Dictionary<string, (long Amount, long Most, double Income, Func<long, long> Due)> Stocks { get; } = [];
    }
}
