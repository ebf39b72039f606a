/*
 * Runs the game server from its command line to its exit code. The options are read first, while
 * the log still writes directly; then the log gets its own thread, the server starts, and the main
 * thread sleeps until a signal sets the event. The exit code is 0 after a normal end or a call for
 * help, 2 for a missing or wrong command line, and 1 for a network, file or database failure.
 */
using System.Globalization;
using System.Net.Sockets;
using Microsoft.Data.Sqlite;
using Quorvel.Engine;
using Quorvel.Server;
using SQLitePCL;

// The game writes and reads its numbers and times the same way on every system.
CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;

// The log writes the help, too: writing to the console directly would end the program if its output went to a file on a full disk.
if (args is [] || args.Contains("--help"))
{
    Log.Info(ServerOptions.Help);
    return args is [] ? 2 : 0;
}
ServerSettings settings;
try
{
    settings = ServerOptions.Read(args);
}
catch (FormatException fault)
{
    Log.Error($"{fault.Message}\n\n{ServerOptions.Help}");
    return 2;
}

// These three are disposed in reverse order, so the event outlives the signals that set it. The
// server belongs to the try block below and is disposed before them, so the log still takes the
// lines that it writes while stopping, and the error from the catch block.
using var ended = new ManualResetEventSlim();
using var signals = new EndSignals(ended.Set);
using var log = new PausableLog();
try
{
    using var server = new GameServer(settings);
    Log.Info($"The game server is listening on {settings.Listen}, port {server.Addresses.Game}. Press Ctrl+C to stop it.");
    if (server.World.IsNew) Log.Info($"A new world begins in {Path.GetFullPath(settings.Folder)}, because there was none.");
    ended.Wait();
    return 0;
}
catch (Exception failure) when (failure is SocketException or IOException or UnauthorizedAccessException or SqliteException)
{
    var ports = $"port {settings.GamePort}, {settings.ChatPort} or {settings.RealTimePort}";
    // The first arm that matches wins, so a full disk must be tested before the wider arm about
    // files that can't be written.
    var reason = failure switch
    {
        SqliteException { SqliteErrorCode: raw.SQLITE_BUSY } => "Another server runs with this folder.",
        SocketException { SocketErrorCode: SocketError.AddressAlreadyInUse } => $"Another program uses {ports}. Choose others with --port.",
        SocketException { SocketErrorCode: SocketError.AccessDenied } => $"The system doesn't let you use {ports}. Choose others with --port.",
        SocketException { SocketErrorCode: SocketError.AddressNotAvailable or SocketError.AddressFamilyNotSupported or SocketError.InvalidArgument } =>
            $"{settings.Listen} isn't an address of this machine. Choose another one with --listen, or 0.0.0.0 for all.",
        _ when Faults.IsFullDisk(failure) => $"The disk is full: make room for {Path.GetFullPath(settings.Folder)}.",
        UnauthorizedAccessException or SqliteException { SqliteErrorCode: raw.SQLITE_CANTOPEN or raw.SQLITE_READONLY } =>
            $"It can't write its files in {Path.GetFullPath(settings.Folder)}. If they belong to another user, make the server's user their owner, or choose another folder with --data.",
        _ => failure.Message,
    };
    Log.Error($"The server can't start: {reason}");
    return 1;
}
