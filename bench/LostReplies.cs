using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>
/// Sends commands whose replies are cut off (the first after 0 bytes, the next after 1, and so on), come late, or are lost because the server is
/// killed. Each command must be carried out exactly once. This takes a few minutes. The number of kills can be given as an argument.
/// </summary>
static class LostReplies
{
    private static int wrong;

    public static int Run(string[] args)
    {
        foreach (var byForce in new[] { false, true }) CutBattles(byForce);
        using var world = new KilledServer();
        world.Kills(args.Length > 0 ? int.Parse(args[0]) : 200);
        world.Standstill();
        return wrong == 0 ? 0 : 1;
    }

    private static void Tell(string what, long asked, long counted)
    {
        if (asked != counted) wrong++;
        Console.WriteLine($"{what,-60} {asked,5} commands, {counted,5} counted");
    }

    /// <summary>Fights one battle after another. Each reply is cut one byte later than the one before.</summary>
    private static void CutBattles(bool byForce)
    {
        using var server = new TestServer();
        using var wire = new Wire(server.Port) { Resets = byForce };
        var guest = server.Guest();
        var rival = guest.Ask("ServiceRandomMatch", "\"winRate\":65")["oppPlayers"].keys[0];
        var link = new Link(wire.Port, guest);
        server.World.Do(() => server.World.Players.Find(guest.Uuid).Session = link.Remote.sessionID);
        var (cut, length, fought) = (0, int.MaxValue, 0);
        for (var last = ""; cut < length; cut++)
        {
            wire.Reply = reply =>
            {
                length = reply.Length;
                wire.Reply = whole => [whole];
                return [reply[..cut]];
            };
            Allow(server, guest, rival);
            link.Remote.normalBattle(new BSONObject($$"""{"mode":"normal","defenderID":"{{rival}}"}"""));
            link.Finish();
            var reports = server.World.Do(() => server.World.Store.Find("reports", guest.Uuid)["attackReports"].keys.ToList());
            fought += reports.Count - 1 - reports.IndexOf(last);
            last = reports[^1];
        }
        Tell("Replies cut off after 0, 1, 2 ... bytes, connection " + (byForce ? "reset" : "closed"), cut, fought);
    }

    /// <summary>Removes what would keep the guest from fighting the same opponent again at once.</summary>
    private static void Allow(TestServer server, Device guest, string rival) => server.World.Do(() =>
    {
        server.Rest(guest);
        server.World.Store.Keep("offer", guest.Uuid, Row.Of(("normal" + rival, long.MaxValue)));
        var battles = server.World.Players.Find(rival)["battles"];
        battles.SetField("protectUntil", 0);
        server.World.Store.Keep("battles", rival, battles);
    });

    /// <summary>The game's link to the server, always through the given port. <see cref="Finish"/> repeats failed commands without the usual pause.</summary>
    private sealed class Link
    {
        private readonly int port;

        public Link(int port, Device guest)
        {
            this.port = port;
            FileIO.hashTable = new();
            var game = new SceneObject(new Stage(), "Root") { Active = false }.Add(new DataEngine { gatewayPort = port });
            game.d = new Database { i = game, uuid = guest.Uuid, password = guest.Password, db = new XSONObject("""{"interact":{"ubid":""}}""") };
            Remote = game.r = new RemoteDatabaseX { i = game };
            Remote.init();
            Finish();
        }

        public RemoteDatabaseX Remote { get; }

        public void AddPoint() => Remote.uploadMissionPoints(new BSONObject("""{"deed":"bet","kind":"gold","times":1,"playerMission":1}"""));

        public void Finish()
        {
            while (Remote.cmds.Count > 0)
            {
                Step();
                SpinWait.SpinUntil(() => !Remote.isBusy, 20_000);
                if (Remote.failedTimes == 0) continue;
                Remote.failedTimes = 0;
                Remote.nextRetryTimer = 0;
                Thread.Sleep(5);
            }
        }

        public void Step()
        {
            Remote.xioServerPort = port;
            Remote.update();
        }
    }

    /// <summary>The server in a process of its own, which can be killed and paused.</summary>
    private sealed class KilledServer : IDisposable
    {
        private static readonly string dotnet = Path.Combine(RuntimeEnvironment.GetRuntimeDirectory(), "..", "..", "..", OperatingSystem.IsWindows() ? "dotnet.exe" : "dotnet");

        private readonly TemporaryFolder folder = new();
        private readonly int port = Enumerable.Range(0, 1000).Select(_ => Random.Shared.Next(20_000, 30_000)).First(IsFree);
        private readonly Wire wire;
        private readonly Device guest;
        private readonly Link link;
        private Process process;
        private long asked;

        public KilledServer()
        {
            using (var server = Open())
            {
                guest = new Device(server.Addresses.Game);
                guest.Register();
                guest.Beat("");
                server.World.Do(() =>
                {
                    var council = server.World.Store.Find("council", "");
                    council["current"]["policies"]["policy4"].Set(("status", 1), ("funcEnd", long.MaxValue));
                    server.World.Store.Keep("council", "", council);
                    server.World.Store.Keep("deeds", guest.Uuid, Row.Of(("gold", int.MaxValue)));
                });
            }
            Start();
            wire = new Wire(port);
            link = new Link(wire.Port, guest);
            End();
            using (var server = Open()) server.World.Do(() => server.World.Players.Find(guest.Uuid).Session = link.Remote.sessionID);
            Start();
        }

        /// <summary>
        /// Kills the server again and again. Half of the kills come after the server has replied, and the reply is lost. The other half come 0 to 10 ms
        /// after a request.
        /// </summary>
        public void Kills(int kills)
        {
            for (var kill = 0; kill < kills; kill++)
            {
                var moment = TimeSpan.FromMilliseconds(10.0 * kill / kills);
                var restart = Task.CompletedTask;
                if (kill % 2 == 0) wire.Reply = Lose;
                else wire.Request = _ => restart = Task.Run(() =>
                {
                    wire.Request = _ => { };
                    for (var since = Stopwatch.StartNew(); since.Elapsed < moment;) Thread.SpinWait(10);
                    Restart();
                });
                for (var command = 0; command < 3; command++, asked++) link.AddPoint();
                link.Finish();
                // All replies may have come before the kill. The server is then still restarting.
                restart.Wait();
            }
            Tell($"{kills} kills of the server", asked, Counted());
        }

        /// <summary>Pauses the server for 15 seconds. The client gives up after 12 seconds, and sends the command again.</summary>
        public void Standstill()
        {
            var before = asked;
            Signal("STOP");
            var goesOn = Task.Delay(15_000).ContinueWith(_ => Signal("CONT"));
            for (var command = 0; command < 5; command++, asked++) link.AddPoint();
            while (link.Remote.cmds.Count > 0)
            {
                link.Step();
                Thread.Sleep(20);
            }
            goesOn.Wait();
            Tell("A standstill of 15 s", asked - before, Counted() - before);
        }

        private static bool IsFree(int port)
        {
            try
            {
                foreach (var each in new[] { port, port + 1, port + 2 })
                {
                    using var listener = new TcpListener(IPAddress.Loopback, each);
                    listener.Start();
                }
                return true;
            }
            catch (SocketException)
            {
                return false;
            }
        }

        private IEnumerable<byte[]> Lose(byte[] reply)
        {
            wire.Reply = whole => [whole];
            Restart();
            return [];
        }

        private void Restart()
        {
            End();
            Start();
        }

        private void Start()
        {
            string[] arguments = [typeof(GameServer).Assembly.Location, "--data", folder.Path, "--port", $"{port}"];
            process = Process.Start(new ProcessStartInfo(dotnet, arguments) { RedirectStandardOutput = true });
            if (process.StandardOutput.ReadLine() is null) throw new InvalidOperationException("The server doesn't start");
        }

        private void End()
        {
            process.Kill();
            process.WaitForExit();
            process.Dispose();
        }

        private GameServer Open() => new(new ServerSettings { Folder = folder.Path });

        /// <summary>Stops the server, reads from its files how many commands it has counted, and starts it again.</summary>
        private long Counted()
        {
            End();
            long counted;
            using (var server = Open()) counted = server.World.Do(() => server.World.Missions.Points("player", guest.Uuid));
            Start();
            return counted;
        }

        private void Signal(string name)
        {
            using var kill = Process.Start("kill", [$"-{name}", $"{process.Id}"]);
            kill.WaitForExit();
        }

        public void Dispose()
        {
            End();
            wire.Dispose();
            folder.Dispose();
        }
    }
}
