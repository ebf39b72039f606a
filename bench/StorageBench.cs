using System.Diagnostics;
using BenchmarkDotNet.Attributes;
using Quorvel.Client;

namespace Quorvel.Bench;

/// <summary>
/// Loads a player database of 5 MB in 28 parts, saves its largest part, which is over 1 MB, and saves all parts. Meanwhile, another thread stands in
/// for the game's frames and takes the database's lock every millisecond. The longest time that it had to wait for the lock is printed at the end.
/// Target: everything loads in less than half a second.
/// </summary>
public class StorageBench
{
    private readonly string folder = Directory.CreateTempSubdirectory("quorvel-bench-").FullName;
    private Database d;
    private Thread frames;
    private volatile bool ended;
    private int version;
    private TimeSpan longestWait;

    [GlobalSetup]
    public void SetUp()
    {
        FileIO.persistentPath = folder;
        XSONObject.memkey = 0x5DEECE66D1234567;
        var link = new RemoteDatabaseX { aeskeyArray = "QWERTYUIOPASDFGH"u8.ToArray(), aeskey = "QWERTYUIOPASDFGH" };
        var engine = link.i = new DataEngine { dataFolder = folder, persistentPath = folder, r = link };
        d = new Database { vault = new PasswordVault(new KeyFile(folder + ".key")) };
        d.init(engine);
        d.db = new XSONObject(TreeBench.PlayerDatabase(4_000_000, [.. DatabasePart.All.Select(part => part.Name)]).Text) { path = "$" };
        d.db["gameSettings"].Merge(new XSONObject(TreeBench.PlayerDatabase(1_000_000, "table").Text));
        XSONObject.setAllWritable();
        foreach (var part in DatabasePart.All) d.writeToEncryptedFileThread(part.Name);

        frames = new Thread(Frames);
        frames.Start();
    }

    [GlobalCleanup]
    public void CleanUp()
    {
        ended = true;
        frames.Join();
        XSONObject.memkey = 0;
        Console.WriteLine($"The longest that a frame waited for the tree: {longestWait.TotalMilliseconds:0.00} ms");
        Directory.Delete(folder, recursive: true);
    }

    [Benchmark]
    public bool Load_28_parts() => d.initDBFromSecFiles();

    [Benchmark]
    public void Save_the_largest_part()
    {
        d.db["gameSettings"].SetField("version", 1);
        d.writeToEncryptedFileThread("gameSettings");
    }

    [Benchmark]
    public void Save_28_parts()
    {
        foreach (var part in DatabasePart.All) d.db[part.Name].SetField("version", ++version);
        XSONObject.setAllWritable();
        d.writeChanges();
    }

    private void Frames()
    {
        while (!ended)
        {
            var start = Stopwatch.GetTimestamp();
            lock (Database.gate)
            {
                var wait = Stopwatch.GetElapsedTime(start);
                if (wait > longestWait) longestWait = wait;
            }
            Thread.Sleep(1);
        }
    }
}
