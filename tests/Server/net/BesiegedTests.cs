/*
 * Checks that the server keeps serving an honest player while other devices misuse it in many ways
 * at once. The test first collects the actions, each with the words that the log must contain
 * about it, and then repeats each one on a task of its own while the player plays. Once he has
 * finished and the words have appeared, it stops the tasks and examines his progress and the log.
 */
using System.Buffers.Binary;
using System.Diagnostics;
using System.Net.Sockets;
using System.Text;
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Devices cheat, guess passwords and flood the server, all at the same time, while somebody plays.</summary>
[Collection(ClientTrees.Name)]
public sealed class BesiegedTests
{
    [Fact]
    public async Task A_player_notices_no_attack_on_the_server_and_the_log_names_each_attacker_once_a_minute()
    {
        using var player = new Newcomer();
        using var log = new LogLines();
        var (server, attacks) = (player.Server, new List<(string Refused, Action Attack)>());
        // Each attack comes with words that must appear in the log, or with null if the log needn't mention the attack.
        Attack("attacks on players who weren't offered", (device, _) => device.Ask("ServiceBattle", $"\"mode\":\"normal\",\"defenderID\":\"{player.Id}\""));
        Attack("more soldiers than his camps", (device, time) => device.Beat($"\"gem\":{time},\"units\":{{\"navy\":{{\"own\":2000000000,\"atk\":2000000000,\"health\":2000000000}}}}"));
        Attack("more money than the tables", (device, time) => device.Beat($"\"gem\":{time},\"money\":{{\"curPoints\":9000000000000,\"maxPoints\":9000000000000}}"));
        Attack("mission points for what he never did", (device, _) => device.Ask("ServiceUploadMissionPoints", "\"missionPoints\":{\"deed\":\"battle\",\"kind\":\"pvp\",\"times\":1,\"playerMission\":1}"));
        Attack("more opinions", (device, _) => device.Ask("ServiceFeedback", "\"content\":\"a\""));
        Attack("revenge on players who did him no harm", (device, _) => device.Ask("ServiceTargetMatch", $"\"targetUUID\":\"{player.Id}\",\"urid\":\"any\""));
        Attack("armies that his camps never held", (device, time) =>
        {
            device.Beat($"\"gem\":{time},\"syncKeys\":{{\"{time}\":1}}");
            device.Ask("ServiceUploadSyncData", $"\"syncKey\":\"{time}\",\"reduceData\":{{\"tsCost\":1,\"units\":{{\"navy\":{{\"own\":1000000}}}}}}");
        });
        Attack("more \"buildings\"", (device, time) => device.Beat($"\"gem\":{time},\"buildings\":{{{string.Join(',', Enumerable.Range(0, 300).Select(static at => $"\"f{at}\":\"{new string('a', 1000)}\""))}}}"));
        Attack("127.0.0.1: a text that is too long", (device, _) => device.Ask("ServiceTunnelTest", $"\"a\":\"{new string('a', 100_000)}\""));
        Attack("127.0.0.1: more lines of chat", (device, _) => Speak(server.Server.Addresses.Chat, device.Uuid));
        Attack("127.0.0.1: many wrong passwords", (_, _) => Guess(server.Port, player.Name));
        // This and the next action have null instead of words, so the wait and the count of log
        // lines below skip them.
        attacks.Add((null, () => new Device(server.Port).ShakeHands()));
        attacks.Add((null, () => new Device(server.Port).Send(new byte[4])));

        var time = Stopwatch.StartNew();
        using var ended = new CancellationTokenSource();
        var attackers = attacks.ConvertAll(attack => Task.Run(() =>
        {
            while (!ended.IsCancellationRequested)
            {
                attack.Attack();
                Thread.Sleep(100);
            }
        }));
        player.Play(2);
        // The player may be done before the log has mentioned each kind of misuse, so the loops go
        // on until it has.
        Device.Until(() => attacks.TrueForAll(attack => attack.Refused is null || log.Infos.Any(line => line.Contains(attack.Refused))));
        await ended.CancelAsync();
        // The log is judged only after the loops have ended. An exception in one of them is thrown
        // again here and fails the test.
        await Task.WhenAll(attackers);

        Assert.Equal(0, player.FailedRequests);
        Assert.Contains(player.Deeds, static deed => deed.Text == "upgrades Palace to 2");
        // Guess logs in under this player's name, so even the line about wrong passwords must do
        // without it.
        Assert.DoesNotContain(log.Infos, line => line.Contains(player.Name));
        Assert.DoesNotContain(log.Errors, static line => line.StartsWith("The service") || line.StartsWith("A frame"));
        // At one line a minute, 1.5 minutes can bring two lines with the same words; the limit is
        // then 3.5, which leaves room for one more.
        Assert.All(attacks.Where(static attack => attack.Refused is not null), attack => Assert.InRange(log.Infos.Count(line => line.Contains(attack.Refused)), 1, 2 + time.Elapsed.TotalMinutes));

        void Attack(string refused, Action<Device, int> attack)
        {
            // Each action has its own guest and its own counter, which goes up with each call, so
            // the heartbeats that contain it differ from round to round.
            var (device, time) = (server.Guest(), 0);
            device.Beat("");
            attacks.Add((refused, () => attack(device, ++time)));
        }
    }

    private static void Guess(int port, string name)
    {
        var stranger = new Device(port) { Password = "wrong" };
        stranger.ShakeHands();
        stranger.Ask("ServiceLogin", $"\"username\":\"{name}\"");
    }

    internal static void Speak(int port, string id, string text = "spam", int lines = 100)
    {
        using var client = new TcpClient("127.0.0.1", port);
        // The text goes into the JSON as it is, so a quotation mark in it would break the message.
        var body = Gzip.Pack(Encoding.UTF8.GetBytes($"{{\"Type\":\"Cmd\",\"Cmd\":\"Pub\",\"Channel\":\"World\",\"GID\":\"World\",\"SenderID\":\"{id}\",\"Content\":\"{text}\"}}"));
        var frame = new byte[4 + body.Length];
        // The number in front of the body counts only the packed bytes, not its own four.
        BinaryPrimitives.WriteInt32BigEndian(frame, body.Length);
        body.CopyTo(frame, 4);
        for (var line = 0; line < lines; line++) client.GetStream().Write(frame);
    }
}
