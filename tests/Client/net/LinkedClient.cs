using System.Collections.Concurrent;
using System.Net.Sockets;
using System.Runtime.CompilerServices;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// The game state and its link, without a city or any screens. An additional command, "ping", sends a number, which the server sends back.
/// </summary>
public sealed class LinkedClient
{
    public LinkedClient(int gateway)
    {
        FileIO.hashTable = new ConcurrentDictionary<string, object>();
        FileIO.exitCtl = false;
        var root = new SceneObject(Stage, "Root");
        UI = root.Add<Screen>();
        Game = root.Add(new State { u = UI, d = new Database { uuid = "me", password = "secret" }, gatewayAddr = "127.0.0.1", gatewayPort = gateway });
        Game.d.i = Game;
        Game.r = Link = new PingLink { i = Game };
        Link.init();
        Link.socketCallbackHandler = new PingHandler { i = Game };
        Game.allowInit = false;
        Game.enableFinished = Game.enableRUpdate = true;
    }

    public Stage Stage { get; } = new();
    public State Game { get; }
    public Screen UI { get; }
    public PingLink Link { get; }

    /// <summary>Moves time forward by a number of steps, even if a command times out meanwhile.</summary>
    public void Step(int steps = 1)
    {
        for (var step = 0; step < steps; step++) Stage.Advance(Clock.FixedLength);
    }

    /// <summary>
    /// Moves time forward until the condition holds, but not while a command is in flight. So no command times out just because the machine is busy.
    /// </summary>
    public void Until(Func<bool> done, [CallerArgumentExpression(nameof(done))] string wanted = "")
    {
        for (var step = 0; !done(); step++)
        {
            Assert.True(step < 3000, "After a minute, this still isn't true: " + wanted);
            Assert.True(SpinWait.SpinUntil(() => !Link.isBusy, Device.Patience), "The command in flight never ends");
            Step();
        }
    }

    public sealed class PingLink : RemoteDatabaseX
    {
        /// <summary>The name service answers only while this is set.</summary>
        public ManualResetEventSlim NameService { get; } = new(true);

        /// <summary>If this is set, the server has both an IPv4 and an IPv6 address, but the player has only IPv6 (true) or only IPv4 (false).</summary>
        public bool? HasOnlyIPV6 { get; set; }

        /// <summary>A connection opens only when this task has ended.</summary>
        public Task Line { get; set; } = Task.CompletedTask;

        private CancellationToken stuck = new(canceled: true);

        /// <summary>Whether an attempt to connect waits for the <see cref="Line"/>.</summary>
        public bool IsStuck => !stuck.IsCancellationRequested;

        public override bool isIPV6OnlyByHost(string hostName)
        {
            NameService.Wait();
            return HasOnlyIPV6 is null ? base.isIPV6OnlyByHost(hostName) : i.ipv6Force;
        }

        protected override async Task<TcpClient> Connect(string host, int port, bool overIPV6, CancellationToken end)
        {
            if (HasOnlyIPV6 == !overIPV6) throw new SocketException((int)SocketError.NetworkUnreachable);
            if (!Line.IsCompleted) stuck = end;
            await Line.WaitAsync(end);
            return await base.Connect(host, port, overIPV6 && HasOnlyIPV6 is null, end);
        }

        public void ping(BSONObject par) => EnqueueOnce(nameof(ping), cloneRequest(par));
        public void pingOften(BSONObject par) => Enqueue(nameof(ping), cloneRequest(par));
        public void ping(long n) => pingOften(ScriptedServer.Tree($$"""{"n":{{n}}}"""));
    }

    public sealed class PingHandler : SocketCallbackHandler
    {
        public BSONObject pingEncodeRequest(BSONObject param)
        {
            if (!param.HasField("n")) throw new MissingParameterException("n");
            if (param.HasField("fails")) throw new InvalidOperationException("Nobody thought of this");
            return param;
        }

        public void pingSucceeded(BSONObject result)
        {
            result.SetField("cmd", "pingCallback");
            i.r.nonBlockingResults.Enqueue(result);
        }
    }

    public sealed class State : DataEngine
    {
        public List<long> Pings { get; } = [];
        public List<string> Files { get; } = [];
        public string Refused { get; private set; }

        public void pingCallback(BSONObject result)
        {
            Pings.Add(result["request"].str == "success" ? result["n"].n : -1);
            showErrorInfo(result);
        }

        public override void getFileCallback(ResponseData response)
        {
            Files.Add(response.naked["fileName"].str + " " + Convert.ToHexString(response.aesSecretBytes));
        }

        public override void showErrorInfo(BSONObject result) => Refused = result["failReason"]?.str;
        public override void leaveRefusedCity() { }
    }

    public sealed class Screen : UIEngine
    {
        public List<string> Toasts { get; } = [];
        public bool AccountScreens { get; set; }

        public override void OnStarted() { }
        public override void manualLoad() => AccountScreens = true;
        public override void toast(string msg, string color) => Toasts.Add(color + " " + msg);
        public override void toast(string msg, string color, int delay) => toast(msg, color);
        public override void toast(string msg, string color, string sound) => toast(msg, color);
        public override void celebrate(string msg, string sign, string sound) => toast(msg, "green");
    }
}
