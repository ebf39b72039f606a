/*
 * Damages, deletes or swaps the files of a game world and checks what a server makes of them. The
 * constructor lets a server make a copy of its world, plays on and then takes all its files as
 * they are in mid-run, as a kill would leave them. The player's gems tell the states apart: 7 in
 * the copy, 8 in the world itself, 9 after a test has played on. Most tests change files through
 * At and Damage, then call Start, which returns the gems that survived, or Open if they need the
 * running server.
 */
using Microsoft.Data.Sqlite;
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>
/// Whatever happens to one of the world's files, the server starts again, and loses at most what has been done since its last copy.
/// </summary>
public sealed class DamageTests : IDisposable
{
    private const string World = "world.db", Log = "world.db-wal", Key = "server.key";

    private readonly TemporaryFolder folder = new();
    /// <summary>
    /// Has no port yet: the constructor and Open point it to whichever server runs at the time.
    /// </summary>
    private readonly Device player = new(0);
    /// <summary>
    /// The sync keys from the registration. They are older than the copy, and a restored world must
    /// refuse them all the same.
    /// </summary>
    private readonly string known;

    /// <summary>Prepares the files of a server that was killed some time after it had made a copy.</summary>
    public DamageTests()
    {
        // Declared before the server, so that it's disposed after it: the folder goes only when
        // nobody uses it any more.
        using var before = new TemporaryFolder();
        using var server = new TestServer(before.Path, copies: true);
        player.Port = server.Port;
        known = KeysIn(player.Register());
        player.Beat("\"gem\":7");
        // The copy must exist before the next beat, or it could hold 8 gems and no longer differ
        // from the world.
        Device.Until(() => File.Exists(At(Path.Combine("copies", World), before.Path)));
        player.Beat("\"gem\":8");
        // Inside World.Do, no other action changes the world, so the files taken one after another
        // belong to the same moment.
        server.World.Do(() =>
        {
            foreach (var file in Directory.GetFiles(before.Path, "*", SearchOption.AllDirectories))
            {
                // The relative path keeps the subfolder: copies/world.db ends up in copies of the
                // test's folder, too.
                var place = At(Path.GetRelativePath(before.Path, file));
                Directory.CreateDirectory(Path.GetDirectoryName(place));
                File.Copy(file, place);
            }
        });
    }

    public void Dispose() => folder.Dispose();

    [Theory]
    [InlineData(World, "deleted", 7)]
    [InlineData(World, "emptied", 7)]
    [InlineData(World, "cut", 7)]
    [InlineData(World, "overwritten", 7)]
    [InlineData(Log, "deleted", 7)]
    [InlineData(Log, "emptied", 7)]
    [InlineData(Log, "cut", 7)]
    [InlineData(Log, "overwritten", 7)]
    [InlineData(Key, "deleted", 8)]
    [InlineData(Key, "emptied", 8)]
    [InlineData(Key, "cut", 8)]
    [InlineData(Key, "overwritten", 8)]
    [InlineData(World, "untouched", 8)]
    public void A_killed_server_starts_again_even_if_one_of_its_files_is_lost_or_damaged(string file, string damage, int least)
    {
        Damage(At(file), damage);
        // A damaged world or log may cost the progress since the copy, so 7 is enough. A lost key
        // may cost nothing, so there it must be 8.
        Assert.InRange(Start(), least, 8);
        // Start has stopped its server again, so the log must be gone, too. Folders such as
        // "damaged" aren't listed here.
        Assert.Equal([Key, World, World + ".lock"], Directory.GetFiles(folder.Path).Select(Path.GetFileName).Order());
    }

    [Fact]
    public void A_copy_put_back_by_hand_is_not_mixed_with_the_log_of_the_old_world()
    {
        // The log of the newer world still lies beside the file. If the server applied it to the
        // copy, the player wouldn't have exactly 7 gems.
        File.Copy(At("copies/world.db"), At(World), overwrite: true);
        Assert.Equal(7, Start());
        Assert.True(File.Exists(At(Log, Directory.GetDirectories(At("damaged")).Single())));
    }

    [Fact]
    public void A_copy_in_a_new_folder_is_recognized_even_if_its_key_comes_only_with_the_second_start()
    {
        using var place = new TemporaryFolder();
        File.Copy(At("copies/world.db"), At(World, place.Path));
        // The refused start must leave the world recognizable as a copy. Otherwise, the beat after
        // the second start wouldn't be told to resync.
        Assert.Contains($"{At(Key, place.Path)} is missing", Assert.Throws<FileNotFoundException>(() => Open(place.Path)).Message);
        File.Copy(At(Key), At(Key, place.Path));
        using var server = Open(place.Path);
        Assert.Equal("""{"needResync":1}""", player.Beat("\"gem\":9").Print());
    }

    [Fact]
    public void After_a_copy_is_put_back_a_player_must_log_in_again_and_can_then_play_on_only_one_device()
    {
        var (next, old) = (new Device(0) { Uuid = player.Uuid, Name = player.Name, Password = player.Password }, known);
        // The second round puts the same copy back once more, this time against the keys that the
        // first device got at the end of the first round.
        for (var time = 1; time <= 2; time++)
        {
            File.Copy(At("copies/world.db"), At(World), overwrite: true);
            using var server = Open();
            next.Port = player.Port;
            // Asks everything twice, since being refused once must not open the way for the next
            // try.
            for (var again = 0; again < 2; again++)
            {
                Assert.Equal("serviceUnavailable", player.Ask("ServiceProtect", "\"addHours\":2")["failReason"].str);
                Assert.Equal("""{"needResync":1}""", player.Beat($"\"gem\":9,\"syncKeys\":{old}").Print());
                Assert.Equal("""{"needResync":1}""", Enter(player, old).Print());
                Assert.Equal("""{"needResync":1}""", Enter(player, null).Print());
            }
            next.ShakeHands();
            var restored = next.LogIn();
            Assert.Equal(7, restored["playerInfo"]["gem"].n);
            var keys = KeysIn(restored);
            Assert.Equal("success", Enter(next, keys)["request"].str);
            Assert.Single(next.Beat($"\"gem\":7,\"syncKeys\":{keys}")["playerUpdate"]["messages"].list, isLetter);
            // The first device still has progress that the restored world has lost. The server accepts none of it.
            Assert.Equal("multiLogin", player.Beat($"\"gem\":9,\"syncKeys\":{old}")["failReason"].str);
            Assert.Equal("""{"needResync":1}""", Enter(player, old).Print());
            Assert.Equal("""{"needResync":1}""", Enter(player, null).Print());

            // Somebody who registers after the copy was put back has lost nothing, so he gets no
            // letter about it.
            var newcomer = new Device(player.Port);
            newcomer.Register();
            Assert.DoesNotContain(newcomer.Beat("\"gem\":1")["playerUpdate"]["messages"].list, isLetter);
            // Logging in moves the game back to the first device. The same request without keys
            // that was refused above now succeeds.
            old = KeysIn(player.LogIn());
            Assert.Equal("success", Enter(player, null)["request"].str);
        }

        static bool isLetter(BSONObject message) => message["msgType"]?.str == "PutBack";

        // Sends the heartbeat that begins a session. Without keys, playerData is an empty object;
        // otherwise, it holds only the syncKeys, which are JSON already and go in unquoted.
        static BSONObject Enter(Device device, string keys) =>
            device.Ask("ServiceHeartbeat", $"\"playerData\":{{{(keys is null ? "" : $"\"syncKeys\":{keys}")}}},\"brotherhoodData\":{{}},\"heartbeatInitSession\":\"{device.Session}\"");
    }

    [Theory]
    [InlineData(World)]
    [InlineData(Log)]
    [InlineData(Key)]
    public void Without_a_copy_the_server_says_what_is_wrong_and_leaves_everything_as_it_is(string file)
    {
        Directory.Delete(At("copies"), recursive: true);
        // Only a new world is still entirely in its log, so that emptying the log loses all of it.
        if (file == Log) BeginAnew();
        Damage(At(file), "emptied");
        // An emptied log is noticed by what the world then lacks, so the message names the world's
        // file instead of the log.
        Assert.Contains(At(file == Log ? World : file), Assert.Throws<FileNotFoundException>(() => Start()).Message);
        Assert.Equal(0, new FileInfo(At(file)).Length);
        // The log may hold the only remains of an emptied world, so the failed start must not
        // clear it.
        if (file == World) Assert.NotEqual(0, new FileInfo(At(Log)).Length);
        Assert.False(Directory.Exists(At("damaged")));

        // Replaces the files with those of a server that has just begun. They are taken while it
        // runs, because SQLite moves the log into the world's file when the last connection
        // closes.
        void BeginAnew()
        {
            foreach (var old in Directory.GetFiles(folder.Path)) File.Delete(old);
            using var young = new TemporaryFolder();
            using var server = new GameServer(new ServerSettings { Folder = young.Path });
            server.World.Do(() => Array.ForEach(Directory.GetFiles(young.Path), part => File.Copy(part, At(Path.GetFileName(part)))));
        }
    }

    [Fact]
    public void A_server_that_was_killed_before_its_world_had_a_key_starts_again()
    {
        Directory.Delete(At("copies"), recursive: true);
        File.Delete(At(Key));
        // Without pooling, disposing the connection really closes the file, so that the server
        // finds it free.
        using (var world = new SqliteConnection($"Data Source={At(World)};Pooling=False"))
        {
            world.Open();
            using var rest = world.CreateCommand();
            rest.CommandText = "DELETE FROM trees WHERE id <> 'clock'";
            rest.ExecuteNonQuery();
        }
        using var server = new GameServer(new ServerSettings { Folder = folder.Path });
        new Device(server.Addresses.Game).Register();
    }

    [Fact]
    public void A_world_damaged_in_the_middle_of_play_doesnt_replace_its_copy_and_the_log_reports_the_damage()
    {
        using var log = new LogLines();
        // A copy is made only when the last one is old enough, so without this the server wouldn't
        // check the world during the test.
        MakeOld(At("copies/world.db"));
        var copy = File.ReadAllBytes(At("copies/world.db"));
        using (var server = Open())
        {
            // This test damages a page that the server never reads, so the server finds the damage only when it checks its next copy.
            const string Mark = "a page that nobody reads";
            server.World.Do(() => server.World.Store.Run($"CREATE TABLE ballast(text); INSERT INTO ballast VALUES('{Mark}')"));
            // Moves the log into the world's file. Until then, the marked page might not be in
            // that file, or SQLite would read its newer version from the log and miss the damage.
            server.World.Do(() => server.World.Store.Run("PRAGMA wal_checkpoint(TRUNCATE)"));
            using (var file = new FileStream(At(World), FileMode.Open, FileAccess.ReadWrite, FileShare.ReadWrite))
            {
                var all = new byte[file.Length];
                file.ReadExactly(all);
                // Rounds the mark's position down to the start of its page of 4096 bytes: 10,000
                // becomes 8192. The zeros then wipe exactly this page.
                file.Position = all.AsSpan().IndexOf(System.Text.Encoding.UTF8.GetBytes(Mark)) / 4096 * 4096;
                file.Write(new byte[4096]);
            }
            player.Beat("\"gem\":9");
            Device.Until(() => log.Errors.Any(static line => line.Contains("THE WORLD IS DAMAGED")));
        }
        Assert.Equal(copy, File.ReadAllBytes(At("copies/world.db")));
        // Once restarted, the server gives up the damaged world for the copy, so the 9 gems are
        // lost.
        Assert.Equal(7, Start());
    }

    /// <summary>Here, a file is where the folder for the copies belongs.</summary>
    [Fact]
    public void The_log_doesnt_speak_of_a_last_copy_if_there_has_never_been_one()
    {
        using var log = new LogLines();
        Directory.Delete(At("copies"), recursive: true);
        File.WriteAllText(At("copies"), "");
        using var server = Open();
        player.Beat("\"gem\":9");
        Device.Until(() => log.Errors.Any(line => line.StartsWith("The world can't be copied, and it has no copy yet: ") && line.Contains(At("copies"))));
    }

    /// <summary>On Linux and macOS, a program keeps a file that it has open when somebody deletes it. Windows doesn't let anybody delete such a file.</summary>
    [Fact]
    public void If_the_worlds_file_is_lost_in_the_middle_of_play_the_world_goes_on_and_the_log_reports_the_loss()
    {
        if (OperatingSystem.IsWindows()) return;
        using var log = new LogLines();
        MakeOld(At("copies/world.db"));
        using (var server = Open())
        {
            const int Records = 20;
            for (var at = 0; at < Records; at++) server.World.Do(() => server.World.Store.Keep("test", $"{at}", Row.Of(("text", new string('x', 100_000)))));
            File.Delete(At(World));
            player.Beat("\"gem\":9");
            Device.Until(() => Errors().Any(static line => line.Contains("THE WORLD IS DAMAGED")));
            // The order counts, too: first the failed copy, then the damage. What follows "
            // Restart" isn't compared.
            Assert.Equal([$"The world can't be copied, so its last copy stays: Could not find file '{At(World)}'.", $"THE WORLD IS DAMAGED: {At(World)} is missing."], Errors().Select(static line => line.Split(" Restart")[0]));
            Assert.Equal(Records, server.World.Do(() => server.World.Store.Ids("test").Count));
            Assert.Equal(9, player.LogIn()["playerInfo"]["gem"].n);
        }
        // The deleted file lived only as long as the server had it open, so the next start has
        // nothing but the copy.
        Assert.Equal(7, Start());

        IEnumerable<string> Errors() => log.Errors.Where(line => line.Contains(At(World)));
    }

    [Theory]
    [InlineData(5, 55, false), InlineData(5, 65, true), InlineData(1000, 65, false), InlineData(1000, 150, true)]
    public void The_world_is_copied_every_hour_or_less_often_if_it_is_large(long megabytes, int minutes, bool isDue)
    {
        // The file only claims this size: the added part takes up no space on the disk.
        using (var world = new FileStream(At(World), FileMode.Open)) world.SetLength(Math.Max(world.Length, megabytes * 1_000_000));
        File.SetLastWriteTimeUtc(At("copies/world.db"), DateTime.UtcNow.AddMinutes(-minutes));
        // The server copies its key before the world, so a new copy of the key shows that copying has begun.
        File.Delete(At("copies/server.key"));
        // The server is stopped before the check. That no copy was begun can't be waited for, only
        // looked up afterwards.
        using (Open()) player.Beat("\"gem\":9");
        Assert.Equal(isDue, File.Exists(At("copies/server.key")));
    }

    [Fact]
    public void A_full_disk_adds_only_one_line_to_the_log_and_this_line_says_what_to_do()
    {
        using var log = new LogLines();
        using var server = new TestServer();
        var guest = server.Guest();
        server.DiskIsFull = true;
        // About 200,000 characters, so that each beat has something large to store.
        var large = string.Join(',', Enumerable.Repeat($"\"{new string('x', 1000)}\"", 200));
        for (var time = 0; time < 3; time++) Assert.Equal("serviceUnavailable", guest.Beat($"\"tutorial\":[{large}]")["failReason"].str);
        Assert.Equal([$"The disk is full: make room for {server.Folder}. Until then, players are refused."], log.Errors.Where(line => line.Contains(server.Folder)));
        Assert.DoesNotContain(log.Errors, static line => line.Contains("SQLite Error 13"));
    }

    [Fact]
    public void The_copies_of_seven_days_stay_as_long_as_the_disk_has_space()
    {
        string[] days = [.. Enumerable.Range(1, 8).Select(static day => $"world-2025-01-0{day}.db")];
        var earlierToday = $"world-{Yesterday.AddDays(1):yyyy-MM-dd}.db";
        // The clock was once a century ahead for some days.
        var ahead = Enumerable.Range(1, 8).Select(static day => $"world-2127-01-0{day}.db");
        foreach (var copy in days.Concat(ahead).Append(earlierToday)) File.WriteAllText(At($"copies/{copy}"), "");
        MakeOld(At("copies/world.db"));
        MakeCopy(1);
        // The last world.db becomes yesterday's copy. With it, nine past days have one, so the two
        // oldest go and seven stay. Today's copies don't count among the seven, and those dated in
        // the future are removed.
        Assert.Equal([.. days[2..], $"world-{Yesterday:yyyy-MM-dd}.db", earlierToday, "world.db"], Copies());

        // The file only claims this size: it takes up no space on the disk.
        using (var large = new FileStream(At($"copies/{days[4]}"), FileMode.Open)) large.SetLength(new DriveInfo(folder.Path).TotalSize);
        MakeOld(At("copies/world.db"));
        MakeCopy(2);
        Assert.Equal([.. days[5..], $"world-{Yesterday:yyyy-MM-dd}.db", earlierToday, "world.db"], Copies());

        // The pattern leaves out the copied key. In ordinal order, '-' comes before '.', so
        // world.db is last.
        IEnumerable<string> Copies() => Directory.GetFiles(At("copies"), "world*").Select(Path.GetFileName).Order(StringComparer.Ordinal);

        void MakeCopy(int gems)
        {
            using var server = Open();
            player.Beat($"\"gem\":{gems}");
            // MakeOld has set the time to exactly Yesterday, so only a new copy can be more than
            // an hour younger.
            Device.Until(() => File.GetLastWriteTimeUtc(At("copies/world.db")) > Yesterday.AddHours(1) && !File.Exists(At("copies/world.db.unfinished")));
        }
    }

    [Fact]
    public void Only_the_owner_of_the_worlds_files_can_read_them()
    {
        if (OperatingSystem.IsWindows()) return;
        // File.Copy takes the permissions along on Unix, so these files show those that the server
        // gave to its own. The name is compared only to appear in the message of a failure.
        foreach (var file in Directory.GetFiles(folder.Path, "*", SearchOption.AllDirectories)) Assert.Equal((file, UnixFileMode.UserRead | UnixFileMode.UserWrite), (file, File.GetUnixFileMode(file)));
    }

    private static string KeysIn(BSONObject database) => database["playerInfo"]["syncKeys"].Print();

    /// <summary>
    /// Computed once for the whole class, so that file times and the dates in file names agree even
    /// if midnight passes during a test.
    /// </summary>
    private static DateTime Yesterday { get; } = DateTime.UtcNow.AddDays(-1);

    private static void MakeOld(string copy) => File.SetLastWriteTimeUtc(copy, Yesterday);

    private string At(string file, string place = null) => Path.Combine(place ?? folder.Path, file);

    /// <summary>Starts the server, logs in and plays on. Returns how many gems the player had when he logged in.</summary>
    private long Start()
    {
        // Stops the server on return, so the caller finds the files closed and can change them or
        // start again.
        using var server = Open();
        var had = player.LogIn()["playerInfo"]["gem"].n;
        Assert.Equal("success", player.Beat("\"gem\":9")["request"].str);
        return had;
    }

    /// <summary>
    /// Also points the player to the new server's port, which can differ with each start. The
    /// caller must dispose the server before another one opens the same folder.
    /// </summary>
    private GameServer Open(string place = null)
    {
        var server = new GameServer(new ServerSettings { Folder = place ?? folder.Path, MakesCopies = true });
        player.Port = server.Addresses.Game;
        return server;
    }

    private static void Damage(string file, string how)
    {
        if (how == "deleted") File.Delete(file);
        // A deleted file can't be opened below, and an untouched one must stay as it is.
        if (how is "deleted" or "untouched") return;
        using var damaged = new FileStream(file, FileMode.Open);
        if (how == "emptied") damaged.SetLength(0);
        if (how == "cut") damaged.SetLength(damaged.Length / 2);
        if (how == "overwritten")
        {
            damaged.Position = damaged.Length / 2;
            // Writes zeros from the middle on, at most 40 * 4096 = 163,840 bytes, and never beyond
            // the end, so the length stays the same. In a file of 1,000,000 bytes, these are the
            // bytes from 500,000 up to 663,840.
            damaged.Write(new byte[Math.Min(damaged.Length / 2, 40 * 4096)]);
        }
    }
}
