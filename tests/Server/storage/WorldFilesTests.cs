using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>What happens to the world when its disk is full, one of its files is lost, or the machine's clock jumps.</summary>
public sealed class WorldFilesTests
{
    [Fact]
    public void On_a_full_disk_the_server_refuses_changes_until_there_is_free_space_again()
    {
        using var server = new TestServer();
        var player = server.Guest();
        server.DiskIsFull = true;
        var large = string.Join(',', Enumerable.Repeat($"\"{new string('x', 1000)}\"", 200));
        for (var time = 0; time < 2; time++)
        {
            var refused = player.Beat($"\"gem\":7,\"tutorial\":[{large}]");
            Assert.Equal(("failed", "serviceUnavailable"), (refused["request"].str, refused["failReason"].str));
        }
        server.DiskIsFull = false;
        Assert.NotEqual(7, player.LogIn()["playerInfo"]["gem"].n);
        Assert.Equal("success", player.Beat($"\"gem\":7,\"tutorial\":[{large}]")["request"].str);
        Assert.Equal(7, player.LogIn()["playerInfo"]["gem"].n);
    }

    [Fact]
    public void The_log_of_the_database_starts_over_even_while_the_world_keeps_changing()
    {
        using var server = new TestServer();
        var log = Path.Combine(server.Folder, "world.db-wal");
        var (text, begun, at) = (new string('x', 100_000), Salt(), 0);
        Assert.NotEqual(0, begun);
        Device.Until(() =>
        {
            server.World.Do(() => server.World.Store.Keep("test", $"{at++ % 100}", Row.Of(("text", text), ("at", at))));
            return Salt() != begun;
        });
        server.Restart();
        Assert.Equal(at, server.World.Do(() => server.World.Store.Find("test", $"{(at - 1) % 100}")["at"].n));

        // Each new log has a different salt.
        long Salt()
        {
            using var file = new FileStream(log, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
            var head = new byte[24];
            return file.ReadAtLeast(head, head.Length, throwOnEndOfStream: false) < head.Length ? 0 : BitConverter.ToInt64(head, 16);
        }
    }

    [Theory]
    [InlineData("world.db")]
    [InlineData("server.key")]
    public void A_lost_file_is_restored_from_its_copy_but_if_there_is_none_the_server_doesnt_start(string file)
    {
        using var folder = new TemporaryFolder();
        var (lost, copy) = (Path.Combine(folder.Path, file), Path.Combine(folder.Path, "copies", "world.db"));
        var player = new Device(0);
        using (var server = Start(copies: false))
        {
            player.Register();
            Begin();
        }
        File.Move(lost, lost + ".away");
        var left = Directory.GetFiles(folder.Path);
        Assert.Contains(lost, Assert.Throws<FileNotFoundException>(() => Start(copies: true).Dispose()).Message);
        Assert.Equal(left, Directory.GetFiles(folder.Path));
        File.Move(lost + ".away", lost);

        using (Start(copies: true))
        {
            Assert.Equal("success", player.Beat("\"gem\":7")["request"].str);
            Assert.True(SpinWait.SpinUntil(() => File.Exists(copy), Device.Patience));
        }
        File.Delete(lost);
        // The restored server knows the account and the key of the player's session, so he needs no new handshake.
        using (Start(copies: true))
        {
            Assert.Equal(7, player.LogIn()["playerInfo"]["gem"].n);
            Assert.Equal("success", player.Beat("\"gem\":7")["request"].str);
        }

        GameServer Start(bool copies)
        {
            var server = new GameServer(new ServerSettings { Folder = folder.Path, MakesCopies = copies, ReadyCities = true });
            player.Port = server.Addresses.Game;
            return server;
        }

        void Begin() => player.Ask("ServiceHeartbeat", $"\"heartbeatInitSession\":1,\"playerData\":{{}},\"brotherhoodData\":{{}},\"sessionID\":\"{player.Session}\"");
    }

    /// <summary>A machine without a battery for its clock starts with a time that is long past. It learns the right time from the network a little later.</summary>
    [Fact]
    public void The_worlds_time_doesnt_leap_ahead_when_a_clock_that_was_behind_is_set_right()
    {
        using var folder = new TemporaryFolder();
        const long Month = 30 * 86_400_000L, Minute = 60_000;
        var clock = 1_900_000_000_000;
        using (var server = Start()) Assert.Equal(clock, server.World.Now);
        clock -= Month;
        using (var server = Start())
        {
            Assert.InRange(server.World.Now, clock + Month, clock + Month + Minute);
            clock += Month + Minute;
            Assert.Equal(clock, server.World.Now);
        }

        GameServer Start() => new(new ServerSettings { Folder = folder.Path, Clock = () => clock });
    }

    /// <param name="restart">When the server is started again: "early", while the clock is still behind, or "late", after it was set right.</param>
    /// <param name="off">By how many milliseconds the person who sets the clock right by hand misses the time.</param>
    [Theory]
    [InlineData("", -2000)]
    [InlineData("early", 60_000)]
    [InlineData("late", 60_000)]
    public void Nor_does_it_if_the_clock_is_set_right_by_hand_or_the_server_restarts_meanwhile(string restart, long off)
    {
        using var folder = new TemporaryFolder();
        const long Month = 30 * 86_400_000L, Minute = 60_000;
        var clock = 1_900_000_000_000;
        using (var first = Start()) Assert.Equal(clock, first.World.Now);
        clock -= Month;
        var server = Start();
        Assert.InRange(server.World.Now, clock + Month, clock + Month + Minute);
        if (restart != "") server.Dispose();
        if (restart == "early")
        {
            server = Start();
            Assert.InRange(server.World.Now, clock + Month, clock + Month + Minute);
        }
        clock += Month + off;
        if (restart == "late") server = Start();
        using (server) Assert.InRange(server.World.Now, clock, clock + Minute);

        GameServer Start() => new(new ServerSettings { Folder = folder.Path, Clock = () => clock });
    }

    [Fact]
    public void The_worlds_time_goes_on_when_a_clock_that_ran_ahead_is_set_right()
    {
        using var folder = new TemporaryFolder();
        const long Month = 30 * 86_400_000L, Minute = 60_000;
        var clock = 1_900_000_000_000;
        using (var server = Start())
        {
            var begun = server.World.Now;
            clock += Month;
            Assert.Equal(begun + Month, server.World.Now);
            clock -= Month;
            clock += Minute;
            // A clock that was set back can't say how much time has passed. The world's time stays where it was, and runs on from there.
            Assert.Equal(begun + Month, server.World.Now);
            clock += Minute;
            Assert.Equal(begun + Month + Minute, server.World.Now);
            server.World.Do(() => server.World.Store.Keep("test", "note", BSONObject.obj));
        }
        clock += Minute;
        using (var server = Start()) Assert.Equal(1_900_000_000_000 + Month + 2 * Minute, server.World.Now);

        GameServer Start() => new(new ServerSettings { Folder = folder.Path, Clock = () => clock });
    }
}
