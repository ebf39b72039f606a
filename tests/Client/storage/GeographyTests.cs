/*
 * Checks how the game gets its geography tables at the start: from the package if their checksums
 * match those of the server, and otherwise by download. Start plays the whole sequence with a
 * GeographyTables as the server, and Link collects the requests until Deliver answers them. Keys,
 * checksums and loaded tables are kept in static members of FileIO, so each test fills in what it
 * needs before it loads.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class GeographyTests : IDisposable
{
    private readonly TemporaryFolder folder = new();
    private readonly Link link;
    private readonly DataEngine engine;
    private readonly FileIO files;

    public GeographyTests()
    {
        FileIO.persistentPath = folder.Path;
        link = new Link(folder.Path);
        // The three objects need each other: the engine gets the link, the files get the engine,
        // and the link gets the files last, because Deliver reports to them.
        engine = new DataEngine { r = link };
        files = new FileIO { i = engine };
        files.init();
        link.Files = files;
    }

    public void Dispose()
    {
        folder.Dispose();
        FileIO.key = null;
        XSONObject.svrkey = FileIO.svrkey = 0;
    }

    [Fact]
    public void The_packaged_tables_are_used_if_the_server_has_their_key()
    {
        Start(new GeographyTables(GeographyTables.PackagedKey));

        Assert.False(FileIO.exitCtl);
        // No request means that the tables came from the package.
        Assert.Empty(link.Asked);
        var cities = Table("citiesHash");
        var tokyo = cities[Table("countryCapitalMap")["JP"].str];
        Assert.Equal(("Tokyo", "JP", 3569L, 13969L), (tokyo["na"].str, tokyo["co"].str, tokyo["la"].GetNumber(), tokyo["lo"].GetNumber()));
        Assert.True(cities.svr);
        Assert.Equal("France", Table("countriesHash")["FR"]["na"].str);
    }

    [Fact]
    public void If_the_server_has_a_different_key_all_tables_are_downloaded_once()
    {
        Start(new GeographyTables("ABCDEFGHIJKLMNOP"));

        Assert.False(FileIO.exitCtl);
        // Files enciphered with another key have other checksums, so no packaged table passes. The
        // comparison also shows that each table is requested just once.
        Assert.Equal(GeographyTables.Names, link.Asked);
        Assert.Equal("Tokyo", Table("citiesHash")["ea708771-1956-47f8-898d-340f4a7eec35"]["na"].str);
    }

    [Fact]
    public void Outdated_and_missing_tables_are_downloaded()
    {
        // This text can't have the checksum of the server's table, so it stands for a file left by
        // an earlier version.
        folder.Write("countriesHash.bytes", "an older table");
        // Replaces the first table by one that the package lacks. The name, the path and the
        // loaded flag must be changed together, because FileIO keeps them in separate places.
        files.files[0] = "unpackaged";
        files.paths[0] = Path.Combine(folder.Path, "unpackaged.bytes");
        FileIO.hashTable["unpackagedLoaded"] = false;
        var server = new GeographyTables(GeographyTables.PackagedKey);

        // The server has no table of that name either, so it sends the cities instead. Start uses
        // their checksum for it as well.
        Start(server, name => server.File(name == "unpackaged" ? "citiesHash" : name));

        Assert.False(FileIO.exitCtl);
        Assert.Equal(["unpackaged", "countriesHash"], link.Asked);
        Assert.Equal("Tokyo", Table("unpackaged")["ea708771-1956-47f8-898d-340f4a7eec35"]["na"].str);
    }

    [Fact]
    public void If_a_table_never_has_the_servers_checksum_the_third_check_declares_the_games_files_broken()
    {
        var server = new GeographyTables(GeographyTables.PackagedKey);

        // The three bytes never match the checksum "other", so each download fails the next check.
        Start(server, name => name == "countriesHash" ? [1, 2, 3] : server.File(name), sum: name => name == "countriesHash" ? "other" : server.Sum(name));

        Assert.True(FileIO.exitCtl);
        // The first and the second failed check each request the table again. The third one sets
        // exitCtl and asks no more.
        Assert.Equal(["countriesHash", "countriesHash"], link.Asked);
    }

    [Fact]
    public void A_table_that_cant_be_deciphered_is_empty_but_a_missing_table_stops_the_start()
    {
        var server = new GeographyTables(GeographyTables.PackagedKey);
        FileIO.hashTable["citiesHashBytes"] = server.File("citiesHash");
        // The bytes are those of the server, but this key doesn't fit them.
        FileIO.key = "another key here";

        files.loadFileThread("citiesHash");
        Assert.False(FileIO.exitCtl);
        // The table counts as loaded although it is null, so a start that waits for all tables
        // isn't held up by it.
        Assert.Equal((true, true), (FileIO.hashTable["citiesHashLoaded"], Table("citiesHash").IsNull));

        // Without any bytes there is nothing to decipher, and this time exitCtl must be set.
        FileIO.hashTable.Remove("countriesHashBytes", out _);
        files.loadFileThread("countriesHash");
        Assert.True(FileIO.exitCtl);
    }

    /// <summary>
    /// The zeros shrink to a small packed message, so the limit has to apply to the unpacked size,
    /// which is one byte above it.
    /// </summary>
    [Fact]
    public void A_table_that_exceeds_the_size_limit_of_messages_is_not_unpacked() =>
        Assert.Throws<InvalidDataException>(() => FileIO.decompress(Gzip.Pack(new byte[Frame.LargestSize + 1])));

    [Fact]
    public void The_cities_whose_battles_are_announced_to_everybody_have_the_right_ids_and_names()
    {
        var cities = GeographyTables.Tree("citiesHash");
        var capitals = GeographyTables.Tree("countryCapitalMap");
        var texts = new LngManager();
        texts.init("EN", engine);
        (string Nation, string Id, string Name)[] known =
        [
            ("CN", "a5b8f6b4-9274-4c7e-b816-35b776e160ee", "Beijing"), ("JP", "ea708771-1956-47f8-898d-340f4a7eec35", "Tokyo"),
            ("TW", "94a32db2-76b9-4e32-92f7-0c164cce6864", "Taipei"), ("US", "311a2b66-b419-4a34-9184-6f676e158657", "Washington"),
            ("RU", "52abcab2-0336-4621-95fc-de57144c3fbe", "Moscow"), ("UK", "37162860-cb02-4f7f-94c1-cca0f169dcd1", "London"),
            ("FR", "9bc896f1-bbb2-4155-bcca-ebaa4d0cb6f1", "Paris"),
        ];

        // Rebuilds the list from the tables: nation to capital id, then id to city name. A wrong
        // id or name shows up as a differing entry.
        Assert.Equal(known, known.Select(city => (city.Nation, capitals[city.Nation].str, cities[city.Id]["na"].str)));
        Assert.Equal(known.Select(city => city.Name), known.Select(city => texts.getText(city.Id)));
        Assert.All(GeographyTables.Tree("countriesArray").list, nation => Assert.NotEqual("", texts.getText(nation.str)));
        // The game can't announce these battles to a player whose nation has no capital, so every nation needs one.
        Assert.Equal([], GeographyTables.Tree("countriesArray").list.Select(nation => nation.str).Where(nation => cities[capitals[nation]?.str ?? ""] is null));
    }

    private static XSONObject Table(string name) => (XSONObject)FileIO.hashTable[name + "XSON"];

    /// <summary>Goes through the same steps as the game's start, until the tables are loaded or the game's files are declared broken.</summary>
    private void Start(GeographyTables server, Func<string, byte[]> send = null, Func<string, string> sum = null)
    {
        link.Send = send ?? server.File;
        FileIO.key = server.FileKey;
        FileIO.svrkey = 0x1234567890ABCDEF;
        // Stands in for the checksums that the server announces; sum can replace them to simulate
        // a table that never matches.
        foreach (var name in files.files)
            FileIO.hashTable[name + "MD5"] = name == "unpackaged" ? server.Sum("citiesHash") : (sum ?? server.Sum)(name);

        // The packaged files must be in the folder before the check for updates, which then
        // requests only what is missing. The answers have to arrive before the wait for all files
        // can end.
        files.ResourcesToPersistentPath();
        files.checkFileNeedUpdate();
        link.Deliver();
        Wait(files.fileExistCheck);
        while (!FileIO.exitCtl)
        {
            if (!engine.fileMD5Checked)
            {
                // Set before the check starts, so that the loop doesn't repeat a check until the
                // flag has been cleared.
                engine.fileMD5Checked = true;
                files.fileMD5Check();
            }

            if (files.fileMD5PassCheck()) break;
            // Answers the requests of a failed check, so that the next pass finds the new files.
            link.Deliver();
        }

        // Tables are loaded only after all checksums have matched; a broken game stops here and
        // leaves the judgement to the test.
        if (FileIO.exitCtl) return;
        files.files.ForEach(files.loadFileXSON);
        Wait(files.checkFileLoading);
    }

    private static void Wait(Func<bool> done) => Assert.True(SpinWait.SpinUntil(done, Device.Patience));

    /// <summary>Replaces the server: collects the requests, and answers all of them when told to.</summary>
    private sealed class Link(string folder) : RemoteDatabaseX
    {
        private readonly Queue<string> open = new();

        public List<string> Asked { get; } = [];
        public Func<string, byte[]> Send { get; set; }
        public FileIO Files { get; set; }

        /// <summary>
        /// Only notes the request. The answer comes with Deliver, never inside this call, much as a
        /// real one would arrive later.
        /// </summary>
        public override void getFile(BSONObject par)
        {
            Asked.Add(par["fileName"].str);
            open.Enqueue(par["fileName"].str);
        }

        public void Deliver()
        {
            while (open.TryDequeue(out var name))
            {
                File.WriteAllBytes(Path.Combine(folder, name + ".bytes"), Send(name));
                // Removing the name reports the download as finished, so it must come after the
                // file has been written. Otherwise a check could still read the old file.
                Files.md5CheckFailed.RemoveField(name);
            }
        }
    }
}
