using System.Globalization;
using System.Net;
using System.Net.Sockets;
using Microsoft.Data.Sqlite;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;
using SQLitePCL;

const string Help = """
    The game server of Quorvel, on its own

      --data FOLDER       keep the world in this folder (required)
      --port NUMBER       the first of three ports: game, chat and battle maps (4310)
      --listen ADDRESS    listen on this address (127.0.0.1); 0.0.0.0 stands for all IPv4 addresses, and :: for all IPv4 and IPv6 addresses
      --host NAME         send clients to this host; without it, they stay with the one that they have reached
    """;

// The game writes and reads its numbers and times the same way on every system.
CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;

var chosen = new Dictionary<string, string>();
for (var i = 0; i + 1 < args.Length; i += 2) chosen[args[i]] = args[i + 1];
var port = ServerAddress.UsualPort;
var listen = IPAddress.Loopback;
if (args.Length % 2 != 0 || chosen.Keys.Except(["--data", "--port", "--listen", "--host"]).Any() || !chosen.TryGetValue("--data", out var folder)
    || chosen.TryGetValue("--port", out var number) && !(int.TryParse(number, CultureInfo.InvariantCulture, out port) && port is >= 0 and <= IPEndPoint.MaxPort - 2)
    || chosen.TryGetValue("--listen", out var address) && !IPAddress.TryParse(address, out listen))
{
    Console.Error.WriteLine(Help);
    return 2;
}

using var ended = new ManualResetEventSlim();
using var signals = new EndSignals(ended.Set);
try
{
    using var server = new GameServer(new ServerSettings
    {
        Folder = folder, Listen = listen, TellsNews = true, MakesCopies = true, PublicHost = chosen.GetValueOrDefault("--host"),
        GamePort = port, ChatPort = port == 0 ? 0 : port + 1, RealTimePort = port == 0 ? 0 : port + 2,
    });
    Console.WriteLine($"The game server is listening on {listen}, port {server.Addresses.Game}. Press Ctrl+C to stop it.");
    ended.Wait();
    return 0;
}
catch (Exception failure) when (failure is SocketException or IOException or UnauthorizedAccessException or SqliteException)
{
    var reason = failure switch
    {
        SqliteException { SqliteErrorCode: raw.SQLITE_BUSY } => "Another server runs with this folder.",
        SocketException { SocketErrorCode: SocketError.AddressAlreadyInUse } => $"Another program uses port {port}, {port + 1} or {port + 2}. Choose others with --port.",
        _ => Faults.IsFullDisk(failure) ? "The disk is full." : failure.Message,
    };
    Console.Error.WriteLine($"The server can't start: {reason}");
    return 1;
}
