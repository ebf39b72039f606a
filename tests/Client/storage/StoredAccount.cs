using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>A player database with its files in a folder. Its encryption keys are set as if the game had already connected to a server.</summary>
public sealed class StoredAccount : IDisposable
{
    private const long MemoryKey = 0x5DEECE66D1234567;

    public StoredAccount(string folder, RemoteDatabaseX link = null)
    {
        Folder = Directory.CreateDirectory(folder).FullName;
        FileIO.persistentPath = Folder;
        Nucleus.init();
        XSONObject.memkey = MemoryKey;
        link ??= new RemoteDatabaseX();
        Engine = new DataEngine { dataFolder = Folder, persistentPath = Folder, r = link };
        link.i = Engine;
        link.aeskeyArray = "QWERTYUIOPASDFGH"u8.ToArray();
        link.aeskey = "QWERTYUIOPASDFGH";
        Engine.d = Database = new Database { vault = new PasswordVault(new KeyFile(Folder + ".key")) };
        Database.init(Engine);
    }

    public string Folder { get; }
    public DataEngine Engine { get; }
    public Database Database { get; }

    public void Dispose()
    {
        Nucleus.init();
        XSONObject.memkey = 0;
    }

    /// <summary>The names of the files in the folder. Each holds one part of the database.</summary>
    public IEnumerable<string> Files => Directory.GetFiles(Folder).Select(Path.GetFileName).Order(StringComparer.Ordinal);

    /// <summary>Makes a new database, as after a registration: it has all parts, and all of them must be saved.</summary>
    public void Register(Func<string, string> part)
    {
        var db = XSONObject.obj;
        db.path = "$";
        foreach (var name in DatabasePart.All.Select(part => part.Name)) db.SetField(name, new XSONObject(part(name)));
        XSONObject.initWriteSignals();
        XSONObject.setAllWritable();
        Database.db = db;
    }

    public void Register() => Register(part => part == "playerInfo"
        ? "{\"uuid\":\"id-1\",\"username\":\"安娜\",\"password\":\"se\\\"cret\",\"permKey\":\"PK\",\"memKey\":77,\"serverTime\":1798600000123}"
        : "{\"name\":\"" + part + "\",\"count\":9007199254740993,\"list\":[1,{\"deep\":true}]}");

    public void Save()
    {
        Database.writeToEncryptedFile();
        RunJobs();
    }

    public static void RunJobs()
    {
        while (!Nucleus.waitingQueue.IsEmpty || !Nucleus.isRunningQueueEmpty())
        {
            Nucleus.update();
            if (Nucleus.waitingQueue.IsEmpty || Nucleus.runningQueue.Count == Nucleus.maxThread)
                foreach (var job in Nucleus.runningQueue) SpinWait.SpinUntil(() => job.gearUp);
        }
    }
}
