/*
 * Measures one command's trip to an in-process server and back: set-up starts the server and works
 * off the link's first commands, then each measured call queues one command and drives the link by
 * hand until it is idle.
 */
using BenchmarkDotNet.Attributes;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>How long it takes to connect to a server on this machine, send a command and get the reply. Target: a median below 5 ms.</summary>
[MedianColumn, HideColumns("Error", "StdDev", "Job", "IterationCount", "LaunchCount", "WarmupCount")]
public class LinkBench
{
    private readonly TemporaryFolder folder = new();
    private readonly Stage stage = new();
    private GameServer server;
    private RemoteDatabaseX link;

    [GlobalSetup]
    public void SetUp()
    {
        server = new GameServer(new ServerSettings { Folder = folder.Path, ReadyCities = true });
        FileIO.hashTable = new();
        var game = new SceneObject(stage, "Root") { Active = false }.Add(new DataEngine { gatewayPort = server.Addresses.Game });
        link = game.r = new RemoteDatabaseX { i = game };
        // Commands already waiting after this call are worked off here, or the first measured
        // round trips would include them.
        link.init();
        while (link.cmds.Count > 0) Exchange();
    }

    [GlobalCleanup]
    public void CleanUp()
    {
        // The server goes first, because its data lies in the folder that is deleted next.
        server.Dispose();
        folder.Dispose();
    }

    [Benchmark]
    public void Round_trip()
    {
        link.secureTunnelTest();
        Exchange();
    }

    private void Exchange()
    {
        link.update();
        SpinWait.SpinUntil(() => !link.isBusy);
        // A single failure ends the run, so that a failed exchange isn't timed as a reply.
        if (link.failedTimes > 0) throw new InvalidOperationException("The server doesn't answer");
    }
}
