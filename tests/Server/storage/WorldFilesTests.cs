using Microsoft.Data.Sqlite;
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

    /// <summary>In a world that an earlier version has begun, all trees are in a table without row ids, and stay there.</summary>
    [Fact]
    public void An_older_world_goes_on()
    {
        using var server = new TestServer();
        var player = server.Guest();
        server.World.Do(() => server.World.Store.Run("""
            ALTER TABLE trees RENAME TO newer;
            CREATE TABLE trees(kind TEXT, id TEXT, tree TEXT NOT NULL, PRIMARY KEY(kind, id)) WITHOUT ROWID;
            INSERT INTO trees SELECT * FROM newer;
            DROP TABLE newer
            """));
        server.Restart();
        player.Beat("\"gem\":7");
        server.Restart();
        Assert.Equal(7, player.LogIn()["playerInfo"]["gem"].n);
    }

    /// <summary>Even a reader locks the file for an instant if he opens it at the very moment of a commit.</summary>
    [Fact]
    public async Task A_change_waits_while_somebody_else_has_locked_the_worlds_file()
    {
        using var server = new TestServer();
        using var other = new SqliteConnection($"Data Source={Path.Combine(server.Folder, "world.db")};Pooling=False");
        other.Open();
        Task change;
        using (other.BeginTransaction())
        {
            change = Task.Run(() => server.World.Do(() => server.World.Store.Keep("test", "", BSONObject.obj)));
            await Task.WhenAny(change, Task.Delay(200));
        }
        await change;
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

    /// <summary>
    /// A machine without a battery for its clock starts with a time that is long past, and learns the right time from the network a little later. Each case lists
    /// how many hours the clock moves from one look at the world's time to the next, and how many the world's time should move.
    /// </summary>
    [Theory]
    [InlineData(new[] { -720, 1, 720 }, new[] { 0, 1, 0 })]
    // Somebody sets the clock right by hand, but misses the time by an hour.
    [InlineData(new[] { -720, 719, 1, 1 }, new[] { 0, 0, 0, 1 })]
    [InlineData(new[] { -720, 721, -1, 1 }, new[] { 0, 1, 0, 0 })]
    // The clock changes again and again.
    [InlineData(new[] { -1, 1, -1, 1, -1, -1, 2, 1 }, new[] { 0, 0, 0, 0, 0, 0, 0, 1 })]
    // The machine sleeps for a night while its clock is an hour behind.
    [InlineData(new[] { -1, 8 }, new[] { 0, 7 })]
    // The clock was a month ahead when the world was first played, and is right now. The nights in which nobody plays count.
    [InlineData(new[] { 720, -720, 8, 8 }, new[] { 720, 0, 8, 8 })]
    public void The_worlds_time_neither_goes_back_nor_leaps_when_a_wrong_clock_is_set_right(int[] moves, int[] expected)
    {
        const long Hour = 3_600_000;
        foreach (var restarts in new[] { false, true })
        {
            using var folder = new TemporaryFolder();
            var clock = 1_900_000_000_000;
            var server = Start();
            var passed = new List<int>();
            foreach (var move in moves)
            {
                var before = server.World.Now;
                if (restarts) server.Dispose();
                clock += move * Hour;
                if (restarts) server = Start();
                passed.Add((int)((server.World.Now - before) / Hour));
            }
            server.Dispose();
            Assert.Equal(expected, passed);

            GameServer Start() => new(new ServerSettings { Folder = folder.Path, Clock = () => clock });
        }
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
