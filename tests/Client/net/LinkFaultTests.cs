/*
 * Checks how the game's link to its server behaves when connections, requests or replies go wrong.
 * A LinkedClient queues numbered pings and sends them through a Wire to a ScriptedServer. The
 * tests disturb the wire, the server or the client's own network, and compare the numbers that
 * came back (Pings) with those that the server has heard (Asked). The game's time moves only when
 * a test moves it. Until waits for the exchange in flight before it takes a step, so a slow
 * machine causes no timeout, while Step goes on regardless and can let a command time out.
 */
using System.Net.Sockets;
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Whatever happens between client and server, each command is answered once, and in order.</summary>
[Collection(ClientTrees.Name)]
public sealed class LinkFaultTests : IDisposable
{
    private readonly ScriptedServer server = new();
    private readonly Wire wire;
    private readonly LinkedClient client;

    /// <summary>
    /// The order matters. The wire needs the server's port, and the server must name the wire's
    /// port in its replies before the client starts, or the client would go on past the wire. The
    /// commands of the start-up are then answered and forgotten, so that the tests count only their
    /// own requests.
    /// </summary>
    public LinkFaultTests()
    {
        wire = new Wire(server.Port);
        server.Place = "localhost@" + wire.Port;
        client = new LinkedClient(wire.Port);
        client.Until(() => client.Link.cmds.Count == 0);
        server.Heard.Clear();
    }

    /// <summary>
    /// Some tests have already disposed of the server or the wire, so a second call must do no
    /// harm. The keys in FileIO are static and would otherwise outlive the test.
    /// </summary>
    public void Dispose()
    {
        wire.Dispose();
        server.Dispose();
        FileIO.key = null;
        FileIO.svrkey = 0;
    }

    /// <summary>
    /// The numbers of the pings that reached the server, in order and with repetitions. Requests
    /// without a secret part carry no number and are left out. The query runs anew at each use, so
    /// it shows what has been heard by then.
    /// </summary>
    private IEnumerable<long> Asked => server.Heard.Where(static request => request.Secret is not null).Select(static request => request.Secret["n"].n);

    [Fact]
    public void If_a_reply_is_cut_off_at_any_byte_the_request_is_sent_again()
    {
        var cut = 0;
        // The true length is known only after the first reply, so this value just lets the loop
        // begin.
        var length = int.MaxValue;
        // Cuts one reply short, then puts back a wire that passes replies whole, so that the
        // second attempt succeeds.
        wire.Reply = reply =>
        {
            length = reply.Length;
            wire.Reply = whole => [whole];
            return [reply[..cut]];
        };
        // The handler replaces itself when it runs, so it is kept here to be set again for the
        // next round.
        var change = wire.Reply;
        for (; cut < length; cut++)
        {
            wire.Reply = change;
            // Without this, the failures of the rounds could add up to the limit of fifteen, at
            // which the link gives up.
            client.Link.failedTimes = 0;
            client.Link.ping(cut);
            client.Until(() => client.Game.Pings.Count > cut);
        }

        Assert.InRange(length, 100, 1000);
        Assert.Equal(Enumerable.Range(0, length).Select(n => (long)n), client.Game.Pings);
        // Only the replies were cut, so the server has heard both attempts of each ping.
        Assert.Equal(2 * length, server.Heard.Count);
    }

    [Fact]
    public void A_request_that_is_cut_off_at_any_byte_is_sent_again()
    {
        for (var cut = 0; cut < wire.RequestLength; cut++)
        {
            wire.RequestBytes = cut;
            client.Link.failedTimes = 0;
            client.Link.ping(cut);
            // The wire may be mended only after the failure, or the request could still get
            // through whole. No step is taken between the failure and the mending, so the next
            // attempt can't start too early.
            client.Until(() => client.Link.failedTimes == 1);
            wire.RequestBytes = int.MaxValue;
            client.Until(() => client.Game.Pings.Count > cut);
        }

        Assert.InRange(wire.RequestLength, 50, 1000);
        Assert.Equal(wire.RequestLength, client.Game.Pings.Count);
        // A request that was cut off never counts as heard, so each number appears once here,
        // unlike in the test with the cut replies.
        Assert.Equal(client.Game.Pings, Asked);
    }

    [Fact]
    public void The_link_survives_a_reply_that_names_a_server_which_doesnt_exist()
    {
        // The reply to the first ping is itself intact, but it sends the client to port 1. The
        // second ping therefore fails three times. The fourth attempt arrives although the client
        // can't have heard of the corrected place before.
        server.Place = "127.0.0.1@1";
        client.Link.ping(1);
        client.Until(() => client.Game.Pings.Count == 1);
        server.Place = "localhost@" + wire.Port;
        client.Link.ping(2);
        client.Until(() => client.Game.Pings.Count == 2);
        Assert.Equal((3, true), (client.Link.failedTimes, client.Link.globalStatus));
    }

    /// <summary>
    /// The number says how many failures the link should count. Each name selects an arm of the
    /// switch in the test below. The last name has no arm of its own and uses the default, so a new
    /// fault needs an arm, or it would be tested as a length beyond reason.
    /// </summary>
    public static TheoryData<string, int> Faults => new()
    {
        { "byte by byte", 0 },
        { "in two halves", 0 },
        { "doubled", 0 },
        { "nothing", 1 },
        { "noise", 1 },
        { "noise of the right length", 1 },
        { "one bit changed in the secret part", 1 },
        { "a reply to a different command", 1 },
        { "a length below zero", 1 },
        { "a length beyond reason", 1 },
    };

    [Theory, MemberData(nameof(Faults))]
    public void A_request_is_answered_once_and_sent_again_only_if_its_reply_is_damaged_or_missing(string fault, int failures)
    {
        // The fixed seed gives the same noise in each run.
        var noise = new byte[300];
        new Random(1).NextBytes(noise);
        wire.Reply = reply =>
        {
            wire.Reply = whole => [whole];
            // A reply begins with its length in four bytes, the highest first. So 0xFF as the
            // first byte makes the length negative, and 0x7F makes it more than two billion. The
            // noise of the right length keeps these four bytes and takes the rest from the noise,
            // doubled to 600 bytes to suffice for longer replies.
            return fault switch
            {
                "byte by byte" => reply.Select(one => new[] { one }),
                "in two halves" => [reply[..(reply.Length / 2)], reply[(reply.Length / 2)..]],
                "doubled" => [[.. reply, .. reply]],
                "nothing" => [],
                "noise" => [noise],
                "noise of the right length" => [[.. reply[..4], .. noise.Concat(noise).Take(reply.Length - 4)]],
                "one bit changed in the secret part" => [[.. reply[..^20], (byte)(reply[^20] ^ 1), .. reply[^19..]]],
                "a reply to a different command" => [Frame.Join(ScriptedServer.Tree($$"""{"c":"pelmo","xioServerURI":"{{server.Place}}","msgServerURI":""}"""))],
                "a length below zero" => [[0xFF, .. reply[1..]]],
                _ => [[0x7F, .. reply[1..]]],
            };
        };

        client.Link.ping(1);
        client.Link.ping(2);
        client.Until(() => client.Game.Pings.Count == 2);

        Assert.Equal([1, 2], client.Game.Pings);
        Assert.Equal(failures, client.Link.failedTimes);
        // The server has heard the first ping even if its reply was spoiled. The repetition comes
        // before the second ping, which has to wait in the queue.
        Assert.Equal(failures == 0 ? [1, 2] : [1, 1, 2], Asked);
    }

    [Fact]
    public void A_late_reply_doesnt_disturb_the_next_attempt()
    {
        var late = new TaskCompletionSource();
        wire.Delay = late.Task;
        client.Link.ping(1);
        client.Step();
        Assert.True(SpinWait.SpinUntil(() => server.Heard.Count == 1, Device.Patience));
        // With the step before and the one after, this makes exactly LongestExchange steps: the
        // command is still in flight one step before the limit, and given up at the limit.
        client.Step(RemoteDatabaseX.LongestExchange - 2);
        Assert.True(client.Link.isBusy);
        client.Step();
        Assert.False(client.Link.isBusy);

        client.Step();
        Assert.True(SpinWait.SpinUntil(() => server.Heard.Count == 2, Device.Patience));
        // Releases the reply to the abandoned attempt while the second attempt is in flight. It
        // must neither add another result nor count as a failure.
        late.SetResult();
        client.Link.ping(2);
        client.Until(() => client.Game.Pings.Count == 2);

        Assert.Equal([1, 2], client.Game.Pings);
        Assert.Equal(0, client.Link.failedTimes);
    }

    [Fact]
    public void The_link_waits_for_a_reply_that_comes_slowly()
    {
        using var next = new SemaphoreSlim(0);
        // The pieces are produced lazily, so each waits for its own release. A reply of 250 bytes
        // would come in three pieces, of 100, 100 and 50 bytes.
        wire.Reply = reply => reply.Chunk(100).Select(piece =>
        {
            next.Wait();
            return piece;
        });
        client.Link.ping(1);
        client.Step();
        while (client.Link.isBusy)
        {
            // Almost reaches the time limit before each piece. Because a piece that arrives sets
            // the timer back to zero, the whole reply may take far longer than one limit.
            client.Step(RemoteDatabaseX.LongestExchange - 10);
            next.Release();
            Assert.True(SpinWait.SpinUntil(() => client.Link.timer == 0 || !client.Link.isBusy, Device.Patience));
        }
        client.Until(() => client.Game.Pings.Count == 1);
        Assert.Equal([1], Asked);
    }

    /// <summary>After the fourth failure, the game would switch to IPv6, but this server has only an IPv4 address.</summary>
    [Fact]
    public void A_server_that_was_killed_is_found_again_by_the_first_attempt_after_its_restart()
    {
        server.Dispose();
        client.Link.ping(1);
        client.Until(() => client.Link.failedTimes == 4);

        // The wire still forwards to the old port, so the new server has to take the same one.
        using var next = SamePort.Start(() => new ScriptedServer(server));
        client.Until(() => client.Game.Pings.Count == 1);
        Assert.Equal((4, true), (client.Link.failedTimes, client.Link.globalStatus));
    }

    /// <summary>If packets to one of the server's addresses vanish, no connection is refused, and none is opened.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void While_no_connection_can_be_opened_the_game_tries_IPv4_and_IPv6_in_turn_if_the_server_accepts_both(bool both)
    {
        client.Link.serverAllowIPV6 = both;
        // Blocks each attempt before it can connect, so it ends only by timeout. Until would be of
        // no use here, because it takes no step while a command is in flight.
        client.Link.NameService.Reset();
        client.Link.ping(1);
        for (var attempt = 1; attempt <= 4; attempt++)
        {
            client.Step(RemoteDatabaseX.LongestExchange);
            Assert.Equal(both && attempt % 2 == 1, client.Game.ipv6Force);
        }
        client.Link.NameService.Set();
        client.Until(() => client.Game.Pings.Count == 1);
        // The abandoned attempts are released too when the name service answers, but none of them
        // may still send its request.
        Assert.Equal([1], Asked);
    }

    /// <summary>The server has both IPv4 and IPv6. For five minutes, everything that the player sends to it vanishes.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_player_with_only_IPv4_or_only_IPv6_reaches_his_server_at_once_and_waits_for_it_as_long_as_it_takes(bool hasOnlyIPV6)
    {
        // Connections over the other family now fail as unreachable. Those over the permitted one
        // are really opened over IPv4 in both cases, so the test needs no IPv6 on the machine.
        client.Link.HasOnlyIPV6 = hasOnlyIPV6;
        client.Link.ping(1);
        client.Until(() => client.Game.Pings.Count == 1);

        var mended = new TaskCompletionSource();
        client.Link.Line = mended.Task;
        client.Link.ping(2);
        for (var end = client.Link.networkTimer + 300; client.Link.networkTimer < end;)
        {
            client.Step();
            // Lets the attempt get as far as the dead line before time goes on. Otherwise the
            // steps could outrun it.
            Assert.True(SpinWait.SpinUntil(() => client.Link.IsStuck || !client.Link.isBusy, Device.Patience));
        }
        mended.SetResult();
        client.Until(() => client.Game.Pings.Count == 2);
        Assert.Equal((0, true), (client.Link.failedTimes, client.Link.globalStatus));
        Assert.Equal([1, 2], Asked);
    }

    [Fact]
    public void After_the_fifteenth_failure_the_player_is_told_that_there_is_no_server()
    {
        server.Dispose();
        wire.Dispose();
        client.Link.ping(1);
        var families = new List<bool>();
        while (client.Link.globalStatus)
        {
            var (before, time) = (client.Link.failedTimes, client.Link.networkTimer);
            client.Until(() => client.Link.failedTimes > before);
            families.Add(client.Game.ipv6Force);
            // The first failure comes without a pause before it, but each later one follows about
            // three seconds after the last.
            if (before > 0) Assert.InRange(client.Link.networkTimer - time, 2.9, 3.1);
        }

        // The family changes from the fourth failure on. After the fifteenth it stays as it was,
        // because no further attempt follows.
        Assert.Equal([false, false, false, true, false, true, false, true, false, true, false, true, false, true, true], families);
        Assert.Equal(client.Game.lng.getText("ServerUnavailable"), client.Link.maintenanceMsg);
    }

    /// <summary>The server accepts both IPv4 and IPv6, and every second attempt begins with IPv6.</summary>
    [Fact]
    public void A_player_with_only_IPv4_is_told_that_his_server_is_gone()
    {
        client.Link.ping(1);
        client.Until(() => client.Game.Pings.Count == 1);
        // Attempts over IPv6 now fail as unreachable, an error that doesn't count while the player
        // is offline. The link must still reach its limit when such attempts alternate with
        // refused ones over IPv4.
        client.Link.HasOnlyIPV6 = false;
        server.Dispose();
        wire.Dispose();
        client.Link.ping(2);
        client.Until(() => !client.Link.globalStatus);
    }

    [Fact]
    public void A_player_whose_computer_is_offline_for_a_while_can_go_on()
    {
        client.Link.ping(1);
        client.Until(() => client.Game.Pings.Count == 1);
        client.Link.Line = Task.FromException(new SocketException((int)SocketError.NetworkUnreachable));
        client.Link.ping(2);
        for (var attempts = 0; attempts < 20; attempts++)
        {
            // At 3000 steps a minute, this is four seconds, longer than the pause of three seconds
            // between attempts. Twenty rounds would exceed the limit of fifteen if these failures
            // were counted.
            client.Step(200);
            Assert.True(SpinWait.SpinUntil(() => !client.Link.isBusy, Device.Patience));
        }
        client.Link.Line = Task.CompletedTask;
        client.Until(() => client.Game.Pings.Count == 2);
        Assert.Equal((0, true), (client.Link.failedTimes, client.Link.globalStatus));
    }

    /// <summary>The server accepts both IPv4 and IPv6, but an IPv4 address can't be reached over IPv6.</summary>
    [Fact]
    public void A_player_who_is_offline_can_go_on_even_if_he_has_entered_a_numeric_address()
    {
        client.Link.ping(1);
        client.Until(() => client.Game.Pings.Count == 1);
        // No way leads to this address.
        client.Link.xioServerAddr = "255.255.255.255";
        client.Link.ping(2);
        client.Step(1);
        Assert.True(SpinWait.SpinUntil(() => !client.Link.isBusy, Device.Patience));
        Assert.Equal((true, 0), (client.Link.nextRetryTimer > 0, client.Link.failedTimes));
    }

    /// <summary>The player has entered an address that leads to IPv6, but the server was started with its IPv4 address.</summary>
    [Fact]
    public void A_server_that_sends_its_players_to_a_numeric_address_is_reached_by_the_first_attempt()
    {
        client.Game.gatewayAddr = "::1";
        client.Link.xioServerAddr = "127.0.0.1";
        client.Link.ping(1);
        client.Until(() => client.Game.Pings.Count == 1);
        Assert.Equal(0, client.Link.failedTimes);
    }

    [Fact]
    public void A_refused_request_is_reported_to_its_handler_and_not_sent_again()
    {
        // This changes the replies to all stages, so a new session key can't help, unlike in the
        // next test, where only "bluebird" replies are changed.
        server.Naked = reply => reply.SetField("c", "error");
        client.Link.ping(1);
        client.Until(() => client.Game.Pings.Count == 1);
        Assert.Equal([-1], client.Game.Pings);
        Assert.Equal("serviceUnavailable", client.Game.Refused);
        Assert.Equal([1], Asked);
    }

    [Theory]
    [InlineData(1, 5)]
    [InlineData(2, -1)]
    public void If_the_server_cant_read_a_request_the_client_sends_its_session_key_and_then_the_request_once_more(int unread, int result)
    {
        server.Naked = reply =>
        {
            // The count falls only for "bluebird" replies. With 1, the repeated request succeeds
            // and gives 5. With 2, the repetition is refused as well, and the handler gets -1
            // instead of a third attempt.
            if (reply["c"].str == "bluebird" && unread-- > 0) reply.SetField("c", "error");
        };
        client.Link.ping(5);
        client.Link.ping(6);
        client.Until(() => client.Game.Pings.Count == 2);
        Assert.Equal([result, 6], client.Game.Pings);
        Assert.Equal(["bluebird", "sandbird", "bluebird", "bluebird"], server.Stages);
        Assert.Equal(0, client.Link.failedTimes);
    }

    [Fact]
    public void A_command_that_cant_be_built_is_reported_to_its_caller_and_the_next_one_follows()
    {
        // The first command lacks its number, and the second makes the encoder throw an unexpected
        // exception. Both end as -1 without anything being sent.
        client.Link.pingOften(ScriptedServer.Tree("{}"));
        client.Link.pingOften(ScriptedServer.Tree("""{"n":"no number","fails":true}"""));
        client.Link.ping(2);
        client.Until(() => client.Game.Pings.Count == 3);
        Assert.Equal([-1, -1, 2], client.Game.Pings);
        Assert.Equal([2], Asked);
        Assert.Equal(0, client.Link.failedTimes);
    }

    [Fact]
    public void After_ten_minutes_without_a_failure_the_next_failure_counts_as_the_first()
    {
        wire.Reply = _ => [];
        client.Link.ping(1);
        client.Until(() => client.Link.failedTimes == 13);
        wire.Reply = reply => [reply];
        client.Until(() => client.Game.Pings.Count == 1);

        // LongestExchange / 12 is the number of steps in a second, and 600 seconds are ten
        // minutes.
        client.Step(RemoteDatabaseX.LongestExchange / 12 * 600);
        wire.Reply = _ => [];
        client.Link.ping(2);
        // The old count stays at 13 until the next failure, which then makes it 1 and not 14.
        client.Until(() => client.Link.failedTimes != 13);
        Assert.Equal((1, true), (client.Link.failedTimes, client.Link.globalStatus));
    }

    [Fact]
    public void A_connection_that_fails_now_and_then_doesnt_stop_the_link()
    {
        for (var n = 1; n <= 96; n++)
        {
            // Every sixth ping loses its first reply. That makes 16 failures in all, enough to
            // stop the link if they added up. The last ping, 96, is among them, so the count ends
            // at 1.
            if (n % 6 == 0)
                wire.Reply = _ =>
                {
                    wire.Reply = whole => [whole];
                    return [];
                };
            client.Link.ping(n);
            client.Until(() => client.Game.Pings.Count == n);
        }
        Assert.Equal((1, true), (client.Link.failedTimes, client.Link.globalStatus));
    }

    [Fact]
    public void A_command_that_is_already_waiting_isnt_queued_again_and_keeps_the_values_it_was_queued_with()
    {
        var par = ScriptedServer.Tree("""{"n":1}""");
        client.Link.ping(par);
        // The first ping is still waiting, as no step has been taken. It was queued with a copy,
        // so it keeps the 1, and the second call adds nothing. Only the third call, after the
        // answer, sends the 5.
        par.SetField("n", 5);
        client.Link.ping(par);
        client.Until(() => client.Game.Pings.Count == 1);
        client.Link.ping(par);
        client.Until(() => client.Game.Pings.Count == 2);
        Assert.Equal([1, 5], Asked);
    }

    [Fact]
    public void Failures_reported_while_no_command_is_waiting_arent_counted()
    {
        // Twenty is more than the fifteen failures after which the link would give up.
        for (var times = 0; times < 20; times++) client.Link.commandFailed();
        Assert.Equal((0, true), (client.Link.failedTimes, client.Link.globalStatus));
    }
}
