using System.Diagnostics;
using System.Globalization;
using System.Text.RegularExpressions;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>
/// Kills the running program again and again, from 0 to 1,000 ms after the player has done something, and checks what the next start finds.
/// Money, material, time sand, gems, VIP points, soldiers, buildings and the contents of chests must all be as they were at one moment less than a
/// second before the kill. In half of the runs, the player goes on with quick deeds until the kill. With the argument "moving", each run starts on a
/// new device, which knows only what the server has been told.
/// </summary>
static class KillBench
{
    private const int LongestMoment = 1000;

    /// <summary>How many points a gift is worth to the brotherhood.</summary>
    private const int GiftPoints = 5000;

    /// <summary>How many soldiers a new brotherhood can lend.</summary>
    private const int Lendable = 20;

    /// <summary>The type of the soldiers who march to a closed city and are sent home again. The player has no other soldiers of this type.</summary>
    private const string Travellers = "airForce";
    private const int Travelling = 30;

    /// <summary>How often borrowed soldiers were still there at the next start.</summary>
    private static int loans;

    private static readonly string[] deeds = ["train", "upgrade", "buy", "place", "claim", "give", "borrow", "army", "pay", "battle", "chest"];

    /// <summary>The number of deeds that are finished as soon as they begin. They come first in the list.</summary>
    private static readonly int quick = Array.IndexOf(deeds, "battle");

    public static int Run(string[] args)
    {
        if (args is ["play", var folder, var deed, var restless, .. var account]) Play(folder, deed, restless == "True", account);
        var kills = args.Length > 0 ? int.Parse(args[0]) : 500;
        var lanes = args.Length > 1 ? int.Parse(args[1]) : 4;
        var isMoving = args is [_, _, "moving"];
        var (next, results, unsound) = (-1, new List<Result>(), new List<string>());
        var work = Enumerable.Range(0, lanes).Select(_ => new Thread(Lane)).ToList();
        work.ForEach(lane => lane.Start());
        work.ForEach(lane => lane.Join());

        foreach (var group in results.GroupBy(result => result.Deed))
            Console.WriteLine($"{group.Key,-8} {group.Count(),4} kills, {group.Count(result => result.Age is null),3} torn, oldest state {group.Max(result => result.Age),4:0} ms, on average {group.Average(result => result.Age),3:0} ms");
        foreach (var fault in unsound) Console.WriteLine(fault);
        Console.WriteLine($"{results.Count} kills, {results.Count(result => result.Age is null)} torn, {results.Count(result => result.Age >= 1000)} older than a second; {results.Count(result => result.FromServer)} runs went on from the server's copy, {loans} found soldiers that had been borrowed before");
        return results.All(result => result.Age < 1000) && unsound.Count == 0 ? 0 : 1;

        void Lane()
        {
            using var folder = new TemporaryFolder();
            Life before = null;
            while (true)
            {
                var kill = Interlocked.Increment(ref next);
                var account = isMoving ? before?.Account : null;
                if (account is not null) ForgetDevice(Path.Combine(folder.Path, "player"));
                var life = new Life(folder.Path, deeds[kill % deeds.Length], restless: kill / deeds.Length % 2 == 1, kill * 389 % (LongestMoment + 1), account);
                if (before is not null)
                    lock (results)
                    {
                        if (life.Unsound is { } fault) unsound.Add($"after {before}: {fault}");
                        results.Add(before.Compare(life, isMoving));
                        if (results[^1].Age is not < 1000) Console.WriteLine($"{results[^1]}\n  found {string.Join("\n  found ", life.Found)}\n  {string.Join("\n  ", before.States.TakeLast(12))}\n  killed at {before.End}");
                    }
                // The last run of a lane is only needed to see what the previous kill left behind.
                if (kill >= kills + lanes - 1) return;
                before = life;
            }
        }
    }

    /// <summary>Deletes everything except the server's world.</summary>
    private static void ForgetDevice(string folder)
    {
        foreach (var file in Directory.GetFiles(folder)) File.Delete(file);
        foreach (var part in Directory.GetDirectories(folder))
            if (Path.GetFileName(part) != "world") Directory.Delete(part, recursive: true);
    }

    private sealed record Result(string Deed, int Moment, double? Age, bool FromServer);

    /// <summary>One run of the program, from its start until it is killed: what it found, and each state that it went through.</summary>
    private sealed class Life
    {
        private readonly string deed;
        private readonly int moment;

        public Life(string folder, string deed, bool restless, int moment, string account)
        {
            (this.deed, this.moment) = (deed, moment);
            using var process = Process.Start(new ProcessStartInfo(Environment.ProcessPath, ["kills", "play", folder, deed, $"{restless}", .. account?.Split(' ') ?? []]) { RedirectStandardOutput = true });
            for (string line; (line = Take(process.StandardOutput)) is not "done";)
                if (line is null) throw new InvalidOperationException("The game ended by itself");
            var rest = Task.Run(() => { while (Take(process.StandardOutput) is not null) { } });
            for (var clock = Stopwatch.StartNew(); clock.ElapsedMilliseconds < moment;) Thread.Sleep(1);
            End = Now;
            process.Kill();
            process.WaitForExit();
            rest.Wait();
        }

        public List<string> Found { get; } = [];
        public List<(long Time, string State)> States { get; } = [];
        public long End { get; }

        /// <summary>
        /// What was wrong with the brotherhood or with the traveling soldiers after all orders had been answered; null if nothing was.
        /// </summary>
        public string Unsound { get; private set; }

        public override string ToString() => $"{deed}, killed after {moment} ms";

        /// <summary>The player's name and password.</summary>
        public string Account { get; private set; }

        /// <summary>
        /// Checks whether the next run found a state that this run had. The result's age is the time from the end of that state to the kill, or null
        /// if this run never had the state.
        /// </summary>
        public Result Compare(Life next, bool isMoving)
        {
            var ages = next.Found.Select(found => States.FindLastIndex(state => Own(state.State) == Own(found))).Select(at =>
                at < 0 ? (double?)null : at == States.Count - 1 ? 0 : Math.Max(0, End - States[at + 1].Time)).ToList();
            return new Result(deed, moment, ages.Contains(null) ? null : ages.Max(), next.Found.Count > 1);

            // When each run starts on a new device, borrowed soldiers aren't compared: the server knows of them at once, but learns of everything else
            // only from the next heartbeat. SettleBrotherhood counts them instead.
            string Own(string state) => isMoving ? Regex.Replace(state, "lent [0-9]+, ", "") : state;
        }

        private string Take(StreamReader output)
        {
            if (output.ReadLine()?.Split(' ', 3) is not { } line) return null;
            if (line[0] == "found") Found.Add(line[2]);
            if (line[0] == "account") Account = line[2];
            if (line[0] == "unsound") Unsound = line[2];
            if (line[0] == "loan") Interlocked.Increment(ref loans);
            // The state that a run finds is also the first one that it goes through.
            if (line[0] is "found" or "state") States.Add((long.Parse(line[1]), line[2]));
            return line[0];
        }
    }

    private static long Now => DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();

    /// <summary>Starts the game, reports what it finds, does the deed, and goes on until it is killed.</summary>
    private static void Play(string folder, string deed, bool restless, string[] account)
    {
        var running = new RunningGame(Path.Combine(folder, "player"));
        running.Until(() => running.Game is { enableFinished: true });
        running.FindServer();
        running.Until(() => running.Game.dbExistChecked);
        if (account is [var name, var password]) running.Game.login(name, password);
        else if (!running.Game.dbAuthExist) running.Game.autoRegister();
        else
        {
            running.Until(() => running.Game.dbSecondPartLoaded);
            Tell("found", State(running.Game));
        }
        var (known, told) = (running.Game.d.db, "");
        running.Until(() => running.Game.u.initFinished && running.Game.u.sceneLoaded, () =>
        {
            if ((known is not null || account.Length > 0) && !ReferenceEquals(known, running.Game.d.db)) Tell("found", State(running.Game));
            known = running.Game.d.db;
        });

        running.StopGifts();
        Tell("account", running.Game.d.username + " " + running.Game.d.password);

        SettleBrotherhood(running);
        SettleArmies(running, TellState);
        var player = new Player(running, TellState);
        For(0.3);
        for (var end = player.Do(deed); !end();) For(0);
        Tell("done", "");
        for (var at = 0; at < 100; at++)
        {
            For(0.08);
            if (restless) player.Do(deeds[at % quick]);
        }
        Environment.Exit(1);

        void For(double seconds)
        {
            var end = running.Stage.Clock.Seconds + seconds;
            running.Until(() => running.Stage.Clock.Seconds > end, TellState);
        }

        // Each new state is reported before anything can save it.
        void TellState()
        {
            if (State(running.Game) is var state && state != told) Tell("state", told = state);
        }
    }

    /// <summary>
    /// Checks the player's own brotherhood, which the first run founds. When all waiting orders have arrived, each gift must have been counted once,
    /// both for the brotherhood and for the player. Each of the brotherhood's soldiers must be either in its barracks or lent to the player. After the
    /// check, the borrowed soldiers fall in a battle, so that he can borrow again.
    /// </summary>
    private static void SettleBrotherhood(RunningGame running)
    {
        var (game, db) = (running.Game, running.Game.d.db);
        if (!game.isPlayerInBrotherhood())
        {
            lock (running.Stage.Gate)
            {
                // Borrowed soldiers need a camp.
                var id = db.Int("buildings", "buildingCount") + 1;
                db["buildings"].SetField("buildingCount", id);
                db["buildings"].SetField(id.ToString(), new XSONObject("""{"type":"Camp","lv":1,"x":170,"y":60,"z":0,"upgrading":false,"upgradeUntil":0,"currentAmount":0}"""));
                db["playerInfo"].SetField("maxPopulation", 100);
                game.createBrotherhood("Oak", "bro1", game.getPlayerNation(), "");
            }
            running.Until(() => db.At("brotherhood") is { IsObject: true, Count: > 0 });
        }
        running.Until(() => db["playerInfo"]["orders"].Count == 0 && game.r.cmds.Count == 0);
        var (points, left) = running.World.Do(() => (own()["members"][game.d.uuid]["totalContribution"].n, own()["units"]["lightInfantry"]["own"].n));
        var (gifts, coins, lent) = (db.Long("playerInfo", "broDonation"), db.Long("playerInfo", "broCoin"), db.Long("units", "broArmy", "own"));
        if (lent > 0) Tell("loan", "");
        if (points != gifts * GiftPoints || coins != gifts || left + lent != Lendable) Tell("unsound", $"{gifts} gifts, {points} points, {coins} coins; {left} soldiers and {lent} lent");
        running.World.Do(() =>
        {
            own()["units"]["lightInfantry"].SetField("own", Lendable);
            running.World.Store.Keep("brotherhoods", game.getUBID(), own());
        });
        TestServer.Attack(running.World, game.d.uuid);
        lock (running.Stage.Gate) db["units"].SetField("broArmy", XSONObject.obj);
        running.Until(() => running.World.Do(() => running.World.Players.Find(game.d.uuid)["units"]["broArmy"] is not { Count: > 0 }));

        BSONObject own() => running.World.Store.Find("brotherhoods", game.getUBID());
    }

    /// <summary>
    /// Checks the soldiers who travel. When all orders have been answered and everybody is back, none of them may be missing or exist twice. In
    /// the first run there are none yet, and the deed "battle" removes them all.
    /// </summary>
    private static void SettleArmies(RunningGame running, Action tell)
    {
        var (game, db) = (running.Game, running.Game.d.db);
        running.Until(() => game.cityXSON.Count > 0 && !game.citiesDataHandling && game.tsLocationPointer is not null, tell);
        for (var beats = 0; beats < 2; beats++)
        {
            running.Until(() => game.sync.allowHeartbeat && db["playerInfo"]["orders"].Count == 0 && game.r.cmds.Count == 0, tell);
            game.tellSoon();
            running.Until(() => !game.sync.allowHeartbeat, tell);
            running.Until(() => game.sync.allowHeartbeat, tell);
        }
        var home = db.Int("units", Travellers, "own");
        if (home is not (0 or Travelling)) Tell("unsound", $"{home} soldiers are back, of {Travelling}");
        lock (running.Stage.Gate) db["units"][Travellers].Set(("own", Travelling), ("atk", 100), ("health", 200));
        running.Until(() => running.World.Do(() => running.World.Players.Find(game.d.uuid)["units"][Travellers]["own"].n == Travelling), tell);
    }

    private static void Tell(string what, string state) => Console.WriteLine($"{what} {Now} {state}");

    private static string State(DataEngine game)
    {
        lock (Database.gate)
        {
            var (player, buildings) = (game.d.db["playerInfo"], game.d.db["buildings"]);
            // A refund may overfill a store, and the next income removes the excess. So the excess isn't compared.
            var stocks = Names.Resources.Select(name => $"{name} {Math.Min(player.Long(name, "curPoints"), player.Long(name, "maxPoints"))}");
            var standing = buildings.keys.Where(id => char.IsDigit(id[0])).Select(id => $"{id}:{buildings[id].Text("type")}{buildings[id].Long("lv")}{(buildings[id].Flag("upgrading") ? "+" : "")}");
            var (king, found) = (player["king"], game.d.db["scrolls"].list.Concat(game.d.db["items"].list).Sum(thing => thing.Long("lv1Count") + thing.Long("count")));
            var goods = found + king["policyItems"].list.Concat(king["equipmentItems"].list).Sum(item => item.Long()) + Names.Qualities.Sum(quality => king.Long("sceptre" + quality));
            return string.Create(CultureInfo.InvariantCulture, $"{string.Join(", ", stocks)}, chests {king["chest"]["slotData"].Count}, goods {goods}, unplaced {player.Long("material", "placing")}, gems {player.Long("gem")}, VIP points {game.getVIPPoints()}, soldiers {string.Join('/', Names.Units.Select(type => game.d.db.Long("units", type, "own")))}, lent {game.d.db.Long("units", "broArmy", "own")}, given {player.Long("broDonation")} for {player.Long("broCoin")}, {string.Join(' ', standing)}");
        }
    }

    /// <summary>A player with plenty of everything, who does whatever he is told.</summary>
    private sealed class Player(RunningGame running, Action done)
    {
        private readonly DataEngine game = running.Game;

        private XSONObject info => game.d.db["playerInfo"];

        /// <summary>Begins a deed. The returned function says whether the deed is finished.</summary>
        public Func<bool> Do(string deed)
        {
            lock (running.Stage.Gate)
            {
                foreach (var stock in new[] { "money", "material", "timeSand" }) info[stock]["curPoints"].SetNumber(info.Long(stock, "maxPoints"));
                // Makes the next heartbeat upload soldiers and buildings, because the deeds below set some of them directly.
                game.sync.setUnits();
                game.sync.setBuilding();
                switch (deed)
                {
                    case "train": Train(); break;
                    case "upgrade": Upgrade(); break;
                    case "buy": Buy(); break;
                    case "place":
                        if (!game.u.moveLock) Buy();
                        game.u.temp.GetInChildren<BtnYes>().OnPointerDown(running.Stage.Pointer.Event);
                        break;
                    case "claim": Claim(); break;
                    case "give": Give(); break;
                    case "borrow":
                        if (game.d.db.Long("units", "broArmy", "own") == 0) game.borrowBroUnits("lightInfantry", 2, 2);
                        break;
                    case "army":
                        if (game.d.db.Long("units", Travellers, "own") > 3 && !game.MarchInVain(Travellers, 3)) throw new InvalidOperationException("No army");
                        break;
                    case "pay": Pay(); break;
                    case "battle": return Fight();
                    case "chest": return OpenChest();
                }
                done();
            }
            return static () => true;
        }

        private void Train()
        {
            foreach (var type in Names.Units.Where(static type => type != Travellers)) game.d.db["units"][type]["own"].SetNumber(0);
            info["currentPopulation"].SetNumber(0);
            var (order, cost) = (XSONObject.obj, XSONObject.obj);
            order.AddField(Names.Units[0] + "Amount", Random.Shared.Next(1, 9));
            game.getTrainCost(order, cost, false);
            if (!game.train(cost)) throw new InvalidOperationException("No soldiers: " + cost);
        }

        private void Upgrade()
        {
            var palace = game.u.palaceObj.Get<Palace>();
            game.d.db["buildings"][palace.buildingID].Set(("lv", 1), ("upgrading", false), ("upgradeUntil", 0));
            info.SetField("prestigeLv", 9);
            palace.upgrade();
            if (!game.d.db["buildings"][palace.buildingID].Flag("upgrading")) throw new InvalidOperationException("No upgrade");
        }

        private void Buy()
        {
            game.u.cancelPlacing();
            foreach (var bank in game.u.buildingUIRoot.Children.Where(item => item.Get<Bank>() is { b: true }).ToList()) bank.Get<CtlBuildingAnimation>().destroyBuildingTotally();
            new SceneObject(running.Stage, "shop", game.u.root).Add<BtnBuild>().doBuild("Bank");
        }

        /// <summary>Buys an item for gems.</summary>
        private void Pay()
        {
            game.gemUsageInfo = new XSONObject("""{"mode":"buyScrollMaterial","price":2,"item1ID":"item1","item1Number":1}""");
            if (!game.doGemUsage()) throw new InvalidOperationException("Too few gems");
        }

        private void Give() => game.donateToBrotherhood(new XSONObject($$$"""{"resource":{"money":{{{GiftPoints}}}},"scroll":{},"compoundScroll":{},"item":{}}"""));

        private void Claim()
        {
            var messages = game.d.db["interact"]["messages"];
            messages.Clear();
            messages.Add(new XSONObject($$"""{"umid":"{{Guid.NewGuid()}}","title":"","content":"","timeStamp":{{game.d.serverTime}},"rewardClaimed":false,"rewards":{"gem":7,"vipPoints":1} }"""));
            var row = game.u.ctlMessageUI.messageItemList[0];
            row.index = 0;
            row.manualUpdate();
            row.claimRewards();
            if (!messages[0].Flag("rewardClaimed")) throw new InvalidOperationException("Nothing claimed");
        }

        /// <summary>Gives the player a chest. The returned function opens it.</summary>
        private Func<bool> OpenChest()
        {
            var chests = info["king"]["chest"]["slotData"];
            chests.Clear();
            chests.Add(new XSONObject("""{"openTime":1,"type":"matchChest","canActivate":true}"""));
            game.sync.setKingData();
            game.syncLocalDB();
            done();
            return () =>
            {
                lock (running.Stage.Gate)
                {
                    game.activateChest(0);
                    done();
                }
                return true;
            };
        }

        private Func<bool> Fight()
        {
            foreach (var type in Names.Units.Take(2)) game.d.db["units"][type]["own"].SetNumber(40);
            game.d.db["units"][Travellers]["own"].SetNumber(0);
            game.d.db["battles"].Set(("aiNextAvaiable", 0), ("aiBattleCount", 0));
            game.getCampaignMatch();
            game.ctlBattleUI.OnAttackPointerDown();
            var reports = game.getAllAttackReports();
            reports.Clear();
            return () =>
            {
                // The soldiers come back at once instead of marching.
                lock (Database.gate)
                    foreach (var report in game.getAllAttackReports().list) report.SetField("validTimestamp", 0);
                return game.getAllAttackReports().list.Any(report => report.Flag("handled"));
            };
        }
    }
}
