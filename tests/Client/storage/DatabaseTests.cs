/*
 * Checks how Database saves its parts as enciphered files and loads them again, including failed,
 * interrupted and simultaneous saves. The usual path is Register, which fills the database, then a
 * change to the tree, then Save, and finally a load by the same instance or by a second one on the
 * same folder. Write signals, one for each part, decide what a save has to look at, and the list
 * save/checksums decides which files are valid. Tests step into the middle of a save through the
 * Enciphering hook of their link.
 */
using System.Security.Cryptography;
using System.Text;
using Quorvel.Client;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class DatabaseTests : IDisposable
{
    private readonly TemporaryFolder temporary = new();
    private readonly Link link = new();
    private readonly StoredAccount account;
    private readonly Database d;

    public DatabaseTests()
    {
        account = new StoredAccount(Path.Combine(temporary.Path, "data"), link);
        d = account.Database;
    }

    public void Dispose()
    {
        account.Dispose();
        temporary.Dispose();
    }

    /// <summary>A link whose enciphering a test can watch and disturb.</summary>
    private sealed class Link : RemoteDatabaseX
    {
        /// <summary>
        /// Gets the plain text of each line just before it is enciphered. At that point the text is
        /// already fixed, so a hook that changes the tree acts like a player who does something
        /// during the save.
        /// </summary>
        public Action<string> Enciphering = _ => { };

        public override ArraySegment<byte> encryptLine(ReadOnlySpan<char> text)
        {
            // Called before the base method, so an exception thrown by the hook ends the
            // enciphering as a real failure would.
            Enciphering(text.ToString());
            return base.encryptLine(text);
        }
    }

    [Fact]
    public void The_next_start_loads_what_was_saved()
    {
        account.Register();
        account.Save();
        var next = new StoredAccount(account.Folder).Database;
        // The write signals are static and were used by the save above. They are set up anew, so
        // that the last assertion shows the effect of the load alone.
        XSONObject.initWriteSignals();

        next.continueInitFromEncryptedFile();

        Assert.Equal(d.db.ToBSONObject().ToString(), next.db.ToBSONObject().ToString());
        Assert.Equal(("id-1", "安娜", "se\\\"cret", 1798600000123), (next.uuid, next.username, next.password, next.serverTime));
        // Two parts have names that differ only in case: units is stored in un.bytes and Units in
        // Uni.bytes. Mixing them up would show here.
        Assert.Equal("units", next.units["name"].str);
        Assert.Equal("Units", next.Units["name"].str);
        Assert.DoesNotContain(DatabasePart.All, part => XSONObject.writeSignals[part.Name + "Writable"]);
    }

    [Fact]
    public void Each_part_of_the_database_is_stored_as_a_single_line_of_enciphered_JSON()
    {
        account.Register();
        account.Save();

        var content = File.ReadAllText(Path.Combine(account.Folder, "Uni.bytes"));
        using var aes = Aes.Create();
        aes.Key = link.aeskeyArray;
        // The last character is the line feed that ends the file, and is cut off before the Base64
        // text is decoded.
        var plain = aes.DecryptEcb(Convert.FromBase64String(content[..^1]), PaddingMode.PKCS7);

        Assert.EndsWith("\n", content);
        // The count is 2^53 + 1, the smallest positive integer that a double can't hold. It would
        // come back as 9007199254740992 if it passed through one.
        Assert.Equal("{\"name\":\"Units\",\"count\":9007199254740993,\"list\":[1,{\"deep\":true}]}", Encoding.UTF8.GetString(plain));
    }

    [Fact]
    public void Numbers_that_became_unreadable_because_of_new_keys_are_never_stored()
    {
        account.Register();
        d.beginNewKeys();
        // The numbers in the tree were stored under the former key, so they can't be read
        // correctly from now on. The save must write no file at all rather than wrong numbers.
        XSONObject.memkey++;
        account.Save();
        Assert.Empty(account.Files);
    }

    [Fact]
    public void Only_changed_parts_are_written_even_after_a_load()
    {
        account.Register();
        account.Save();
        Assert.Equal(28, account.Files.Count());
        Assert.True(d.initDBFromSecFiles());
        // With the files gone, whichever file exists at the end must have been written by the
        // saves below.
        foreach (var file in account.Files.ToList()) File.Delete(Path.Combine(account.Folder, file));

        // Changes a value three levels below the root of the database. The signal must reach the
        // part that contains it, here units.
        d.db["units"]["list"][1].SetField("deep", false);
        account.Save();
        account.Save();

        Assert.Equal(["un.bytes"], account.Files);
        Assert.True(d.isSecDBFullySync());
    }

    [Fact]
    public void A_change_made_while_its_part_is_being_written_is_saved_by_the_next_save()
    {
        account.Register();
        // The first save has already taken the text with the old count when the hook sets 5, so it
        // writes the old one and must leave the part marked as changed. The second save sees the
        // 5, and the hook removes itself.
        link.Enciphering = text =>
        {
            if (text.Contains("\"units\"")) d.db["units"].SetField("count", 5L);
            if (text.Contains("\"count\":5")) link.Enciphering = _ => { };
        };

        account.Save();
        account.Save();

        Assert.Equal(5, reload()["units"]["count"].GetNumber());
    }

    [Fact]
    public async Task Changes_made_by_a_single_action_are_stored_together()
    {
        // The 20,000 numbers between paid and got make writing the part slow. Without a common
        // lock, the game would often change got after paid had been written.
        account.Register(_ => $"{{\"paid\":0,\"rest\":[{string.Join(',', Enumerable.Range(0, 20_000))}],\"got\":0}}");
        var stored = new List<(long Paid, long Got)>();
        link.Enciphering = text => stored.Add((new BSONObject(text)["paid"].n, new BSONObject(text)["got"].n));
        var (units, ended) = (d.db["units"], false);
        var game = Task.Run(() =>
        {
            for (var count = 1; !Volatile.Read(ref ended); count++)
            {
                // Both changes belong to one action, so they are made under the gate. A save that
                // read the tree without holding it could store a payment without its reward.
                lock (Database.gate)
                {
                    units["paid"].SetNumber(count);
                    // Stretches the moment in which paid is ahead of got, to make a missing lock
                    // visible.
                    Thread.SpinWait(2000);
                    units["got"].SetNumber(count);
                }
                // The pause lies outside the lock and varies from 0 to 19,000 spins, so that saves
                // get their turn at different moments.
                Thread.SpinWait(count % 20 * 1000);
            }
        });

        while (stored.Count < 50) d.writeToEncryptedFileThread("units");
        Volatile.Write(ref ended, true);
        await game;

        Assert.All(stored, part => Assert.Equal(part.Paid, part.Got));
        // Equal pairs alone would prove little if the game had never run between the saves, so the
        // values must have grown.
        Assert.True(stored[^1].Paid > stored[0].Paid);
    }

    [Fact]
    public void A_running_save_also_writes_later_changes_if_another_save_is_requested()
    {
        using var log = new LogLines();
        xDebug.allowLog = true;
        account.Register();
        link.Enciphering = text =>
        {
            // Ignores other parts, and also the second pass, whose text has the new count.
            // Otherwise each pass would request yet another one.
            if (!text.Contains("\"units\"") || text.Contains("\"count\":5")) return;
            d.db["units"].SetField("count", 5L);
            Assert.False(d.isSecDBFullySync());
            // The outer call still holds the write lock of units, so this call only logs that it
            // can't get it and returns. The outer call has to notice the request and write the
            // part again.
            d.writeToEncryptedFileThread("units");
        };

        d.writeToEncryptedFileThread("units");

        Assert.Contains("writeToEncryptedFileThread 无法获取写入锁 units", log.Errors);
        // The comma makes sure that the count is exactly 5 and not a longer number that starts
        // with 5.
        Assert.Contains("\"count\":5,", link.decryptByAESx3(FileIO.readFromFile("un.bytes")));
    }

    [Fact]
    public void A_failed_save_keeps_the_old_file_and_is_tried_again()
    {
        account.Register();
        account.Save();
        d.db["units"].SetField("count", 5L);
        var old = FileIO.readFromFile("un.bytes");

        link.Enciphering = _ => throw new IOException("full");
        account.Save();
        Assert.Equal(old, FileIO.readFromFile("un.bytes"));
        (link.Enciphering, link.aeskeyArray) = (_ => { }, null);
        // The second kind of failure: the hook does nothing again, but there is no key to encipher
        // with.
        account.Save();
        Assert.Equal(old, FileIO.readFromFile("un.bytes"));
        link.aeskeyArray = "QWERTYUIOPASDFGH"u8.ToArray();
        // Nothing has been changed since the failures. The count of 5 gets stored only if both
        // failed saves left the part marked.
        account.Save();

        Assert.Equal(5, reload()["units"]["count"].GetNumber());
    }

    /// <summary>A sync key marks a payment or a reward as booked, so that it isn't booked twice. It must be saved together with what has been booked.</summary>
    [Fact]
    public void Sync_keys_are_saved_only_when_something_else_in_playerInfo_has_changed()
    {
        account.Register();
        account.Save();
        account.Engine.ramSynckeys.SetField("key-a", BSONObject.Create(1798600000999L));
        // A waiting sync key alone must not cause a save, so it is still in ramSynckeys
        // afterwards.
        account.Save();
        Assert.Equal(1, account.Engine.ramSynckeys.Count);

        // Now that playerInfo is written for another reason, the key moves into its syncKeys and
        // leaves the waiting list.
        d.db["playerInfo"].SetField("username", "b");
        account.Save();

        Assert.Equal(0, account.Engine.ramSynckeys.Count);
        Assert.Equal(1798600000999, reload()["playerInfo"]["syncKeys"]["key-a"].GetNumber());
        // Moving the keys changes playerInfo during its own save. If that left the signal set, the
        // part would count as changed again.
        Assert.False(XSONObject.writeSignals["playerInfoWritable"]);
    }

    /// <summary>
    /// A null content deletes the file and an empty one leaves it without text. "AAAA" is valid
    /// Base64 but yields just three bytes, less than one AES block, and the last text isn't Base64
    /// at all.
    /// </summary>
    [Theory]
    [InlineData("", null, true, false)]
    [InlineData("", "", true, false)]
    [InlineData("anna", "AAAA", false, true)]
    [InlineData("anna", "no base64!", false, true)]
    public void A_missing_or_damaged_part_makes_known_players_log_in_again_and_is_an_error_for_unknown_ones(string known, string? content, bool broken, bool login)
    {
        account.Register();
        account.Save();
        // Kept to show that a failed load leaves the old tree in place instead of one that is
        // partly filled.
        var before = d.db;
        var file = Path.Combine(account.Folder, "cv.bytes");
        if (content == null) File.Delete(file);
        else File.WriteAllText(file, content);
        d.username = known;

        d.continueInitFromEncryptedFile();

        Assert.Same(before, d.db);
        Assert.Equal((true, broken, login), (account.Engine.initAsyncFinished, account.Engine.localDBBroken, account.Engine.needReLogin));
    }

    [Fact]
    public void The_next_start_logs_in_again_if_the_game_was_closed_while_a_guests_account_was_getting_a_name()
    {
        account.Register();
        account.Save();
        (d.uuid, d.username, d.password) = ("id-1", "ben", "new");
        // The stored playerInfo still has the former name and password. The load must keep the
        // newer ones in memory and ask for a log-in, because the two don't match.
        d.continueInitFromEncryptedFile();
        Assert.Equal(("ben", "new", true), (d.username, d.password, account.Engine.needReLogin));
    }

    /// <summary>
    /// A save is valid as soon as its list of checksums has replaced the old one. If the game is killed
    /// before that, the next start finds the old parts. If it is killed later, the next start finds the new parts.
    /// </summary>
    [Theory]
    [InlineData(false, 0)]
    [InlineData(true, 0)]
    [InlineData(true, 14)]
    public void An_interrupted_save_is_valid_either_as_a_whole_or_not_at_all(bool afterItsMoment, int inPlace)
    {
        account.Register(_ => "{\"count\":1}");
        account.Save();
        var old = Content();
        account.Register(_ => "{\"count\":2}");
        account.Save();
        // Undoes the end of the second save: apart from the first inPlace files, the new parts go
        // back to where they wait. With 14, half of the 28 parts are already in place.
        foreach (var file in account.Files.Skip(inPlace).ToList()) File.Move(Path.Combine(account.Folder, file), Path.Combine(Waiting, file));
        // Puts the old parts where a new one is missing. The old list returns only if the kill
        // came before the list was replaced; otherwise the new list stays and makes the waiting
        // parts valid.
        foreach (var (file, content) in old)
            if (!File.Exists(Path.Combine(account.Folder, file)) || file == List && !afterItsMoment) File.WriteAllBytes(Path.Combine(account.Folder, file), content);

        var next = new StoredAccount(account.Folder).Database;
        Assert.True(next.initDBFromSecFiles());

        Assert.All(next.db.list, part => Assert.Equal(afterItsMoment ? 2 : 1, part["count"].GetNumber()));
        // Whether the waiting parts were used or given up, loading must leave none of them behind,
        // or a later start could mistake them for a new save.
        Assert.Equal(["checksums"], Directory.GetFiles(Waiting).Select(Path.GetFileName));

        // The list is added by hand because account.Files doesn't contain it. The bytes are read
        // at once, so the next save can't alter them.
        Dictionary<string, byte[]> Content() => account.Files.Append(List).ToDictionary(file => file, file => File.ReadAllBytes(Path.Combine(account.Folder, file)));
    }

    private static readonly string List = Path.Combine("save", "checksums");

    private string Waiting => Path.Combine(account.Folder, "save");

    [Fact]
    public void A_single_changed_letter_in_a_part_is_noticed_and_the_next_log_in_repairs_the_part()
    {
        using var log = new LogLines();
        account.Register();
        account.Save();
        foreach (var file in account.Files.Select(name => Path.Combine(account.Folder, name)).ToList())
        {
            var content = File.ReadAllBytes(file);
            // Position ^1 is the line feed and up to two padding signs may precede it, so ^10 is a
            // letter of the data. Exchanging A and B keeps the Base64 valid, and the damage can't
            // be noticed by decoding alone.
            content[^10] = content[^10] == 'A' ? (byte)'B' : (byte)'A';
            File.WriteAllBytes(file, content);
            Assert.False(d.initDBFromSecFiles());
            Assert.Contains("A stored file was damaged: " + Path.GetFileName(file), log.Errors);
            // After a log-in, the game saves what the server has sent. It must write the file even though its content was the same before the damage.
            XSONObject.setAllWritable();
            account.Save();
            Assert.True(d.initDBFromSecFiles());
        }
    }

    [Fact]
    public void Files_without_checksums_can_be_loaded_and_the_next_save_adds_the_checksums()
    {
        account.Register();
        account.Save();
        Directory.Delete(Waiting, recursive: true);

        var next = new StoredAccount(account.Folder).Database;
        Assert.True(next.initDBFromSecFiles());
        next.db["units"].SetField("count", 5);
        next.writeChanges();

        // Only units was changed, yet the list must cover all 28 parts; a list with a single line
        // would leave the others unchecked.
        Assert.Equal(28, File.ReadLines(Path.Combine(account.Folder, List)).Count());
    }

    [Fact]
    public void Waiting_saves_are_combined_and_write_only_changed_files()
    {
        account.Register();
        account.Save();
        // Sets all files to an old time, so that a file written later can be told by its date.
        foreach (var file in account.Files) File.SetLastWriteTimeUtc(Path.Combine(account.Folder, file), DateTime.UnixEpoch);

        d.db["units"].SetField("count", 5);
        // Marks each part as changed though only units has new content. The save has to compare
        // contents and skip the other 27 files.
        XSONObject.setAllWritable();
        for (var time = 0; time < 5; time++) d.writeToEncryptedFile();

        // Five requests must end up as a single waiting job, which writes the state found when it
        // runs.
        Assert.Single(Nucleus.waitingQueue);
        StoredAccount.RunJobs();
        Assert.Equal(["un.bytes"], account.Files.Where(file => File.GetLastWriteTimeUtc(Path.Combine(account.Folder, file)) > DateTime.UnixEpoch));
    }

    private sealed class Presence : TimeService
    {
        public override void update() => i.d.playerInfo.SetField("lastServerTime", i.d.serverTime);
    }

    [Fact]
    public void Each_save_stores_when_the_player_last_played()
    {
        account.Register();
        // The save is expected to call update before it writes playerInfo. Without that call, the
        // new server time would not reach the file.
        account.Engine.t = new Presence { i = account.Engine };
        d.serverTime = 1798600000555;
        account.Save();
        Assert.Equal(1798600000555, reload()["playerInfo"]["lastServerTime"].GetNumber());
    }

    [Fact]
    public void Readable_copies_of_the_parts_leave_out_the_secrets_and_loading_them_doesnt_delete_the_secrets()
    {
        account.Register();
        d.writeToFile();
        StoredAccount.RunJobs();

        var copies = string.Concat(account.Files.Select(FileIO.readFromFile));
        Assert.Equal(28, account.Files.Count());
        Assert.Contains("\"username\"", copies);
        Assert.All(new[] { "permKey", "memKey", "cret" }, secret => Assert.DoesNotContain(secret, copies));

        d.db["playerInfo"].SetField("password", "a later one");
        // The copies contain neither keys nor password, so the values expected here can only have
        // stayed in memory. The password of the database must not be replaced by the later one set
        // in the tree.
        d.initFromDBFile();
        Assert.Equal(("se\\\"cret", "PK", 77), (d.password, d.db["playerInfo"]["permKey"].str, d.db["playerInfo"]["memKey"].GetNumber()));
    }

    /// <summary>
    /// Fails the test at once if the files are refused, since the tree would then still be the old
    /// one from memory.
    /// </summary>
    private XSONObject reload()
    {
        Assert.True(d.initDBFromSecFiles());
        return d.db;
    }
}
