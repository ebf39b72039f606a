using System.Net;
using Microsoft.Data.Sqlite;
using Quorvel.Client;
using static SQLitePCL.raw;

namespace Quorvel.Server;

/// <summary>Everything that the server knows. Only one piece of work at a time can change it, and either all changes of that work are stored or none.</summary>
public sealed class World : IDisposable
{
    internal const string Database = "world.db", Key = "server.key";

    private const long ClockNoted = Minute;

    private readonly Lock turn = new();
    private readonly Lock reading = new();
    private readonly Func<long> clock;
    private readonly Copies? copies;
    private readonly Checkpoints checkpoints;
    private long ahead, lead, latest, noted;
    private readonly Task<string> tables = Task.Run(Tables.Sum);
    private readonly Turns requests = new(atOnce: 1);
    private bool working, ended;

    /// <summary>Opens the world in the given folder. A world that can't be read is closed again, so that its files can be moved away.</summary>
    internal static World Open(ServerSettings settings)
    {
        Directory.CreateDirectory(settings.Folder);
        var database = Path.Combine(settings.Folder, Database);
        var store = new Store(database, () =>
        {
            // A new world has neither a key nor copies. But a copy that was put into a new folder may still lack its key, too.
            if (File.Exists(Path.Combine(settings.Folder, Key)) || Copies.Of(database).Count > 0 || Copies.IsCopy(database)) Rescue.MendWorld(database);
        });
        try
        {
            return new World(settings, store);
        }
        catch
        {
            store.Dispose();
            throw;
        }
    }

    private World(ServerSettings settings, Store store)
    {
        clock = settings.Clock;
        ReadyCities = settings.ReadyCities;
        Patience = (long)settings.Patience.TotalMilliseconds;
        Store = store;
        checkpoints = new Checkpoints(this);
        Do(() => GoOn((long)settings.Ahead.TotalMilliseconds));
        // The first record must be on the disk before the key file is made: a folder with a key file but no records counts as a damaged world.
        store.OnDisk().Wait();
        Vault = new Vault(Path.Combine(settings.Folder, Key), Do(() => store.Find("setting", "rsa"))?["pair"]?.str);
        if (settings.MakesCopies) copies = new Copies(store, Vault, checkpoints, settings.Folder);
        Players = new Players(this);
        Sessions = new Sessions(this);
        Newcomers = new Newcomers(this, settings.ForgetsNobody);
        MaskKey = Do(KeptMaskKey);
        Brotherhoods = new Brotherhoods(this);
        BrotherhoodLife = new BrotherhoodLife(this);
        Wars = new Wars(this);
        Cities = new Cities(this);
        CityIndex = new CityIndex(this);
        Council = new Council(this);
        Missions = new Missions(this);
        Offers = new Offers(this);
        Raids = new Raids(this);
        Gifts = new Gifts(this);
        Chat = new ChatLink(this);
        SmallTalk = new SmallTalk(this);
        Arena = new Arena(this);
        RealTimeArenas = new Arenas(this);
        Ranks = new Ranks(this);
        Geography = new GeographyTables(GeographyTables.PackagedKey);
    }

    /// <summary>
    /// The server's time, in milliseconds since 1970. It never goes back, even when somebody sets the machine's clock back. Otherwise everybody would have to
    /// wait again for what was already due. Instead, it runs on, and leads the clock from then on. If the clock later jumps forward by more than half of this
    /// lead, it has probably been set right, and the lead ends.
    /// </summary>
    public long Now
    {
        get
        {
            lock (reading)
            {
                var told = clock() + ahead;
                if (told > latest - lead / 2) lead = 0;
                lead = Math.Max(lead, latest - told);
                return latest = told + lead;
            }
        }
    }

    /// <summary>Whether the world began at this start.</summary>
    internal bool IsNew { get; private set; }

    /// <summary>
    /// A number that changes each time the world is restored from a backup copy; 0 if it never was. Devices and sessions with a different number may remember
    /// things that never happened in the restored world. The number is a time in the far future, because devices store it in a list of times, and delete those
    /// that are a day old.
    /// </summary>
    internal long Course { get; private set; }

    /// <summary>The time to which the world went back when it was last restored from a backup copy; 0 if it never was.</summary>
    internal long CourseBegan { get; private set; }

    /// <summary>Whether new players begin with a palace and without the tutorial.</summary>
    internal bool ReadyCities { get; }

    /// <summary>How long a request may wait for its turn, in milliseconds. After a longer wait, the client will have given up before the turn ends.</summary>
    internal long Patience { get; }

    /// <summary>The key that masks the geography's numbers in the clients' memory. It never changes in the life of a world.</summary>
    internal long MaskKey { get; }

    /// <summary>A checksum of the server's tables. It shows whether a device has the same ones.</summary>
    internal string TablesSum => tables.Result;

    public Store Store { get; }
    public Players Players { get; }
    internal Brotherhoods Brotherhoods { get; }
    internal BrotherhoodLife BrotherhoodLife { get; }
    internal Wars Wars { get; }
    internal Cities Cities { get; }
    public CityIndex CityIndex { get; }
    internal Council Council { get; }
    public Missions Missions { get; }
    internal Offers Offers { get; }
    internal Raids Raids { get; }
    internal Gifts Gifts { get; }
    internal ChatLink Chat { get; }
    internal SmallTalk SmallTalk { get; }

    public Arena Arena { get; }

    /// <summary>The maps of the real-time war.</summary>
    internal Arenas RealTimeArenas { get; }

    internal Ranks Ranks { get; }
    internal Sessions Sessions { get; }
    internal Newcomers Newcomers { get; }
    internal Vault Vault { get; }
    internal GeographyTables Geography { get; }

    /// <summary>
    /// Runs a piece of work that reads or changes the world, as one of the world's turns. All such work must run in here. If it throws an exception, none of
    /// its changes are kept. If the work itself calls this method, the inner work is part of the outer one: both are stored together.
    /// </summary>
    /// <exception cref="OperationCanceledException">The server has ended, and nothing was done.</exception>
    public T Do<T>(Func<T> work)
    {
        lock (turn)
        {
            if (ended) throw new OperationCanceledException();
            if (working) return work();
            working = true;
            try
            {
                var result = work();
                if (Store.HasChanges && Now - noted > ClockNoted) NoteClock();
                Store.Commit();
                checkpoints.ComeWhenDue();
                return result;
            }
            catch (Exception failure)
            {
                Store.Rollback();
                checkpoints.ComeWhenDue(atOnce: failure is SqliteException { SqliteErrorCode: SQLITE_FULL or SQLITE_IOERR });
                throw;
            }
            finally
            {
                working = false;
            }
        }
    }

    /// <summary>
    /// Runs a request's work in a turn of its own. Many requests may come at once. A single thread handles them one after another, so that no other thread
    /// has to wait.
    /// </summary>
    internal Task<T> Next<T>(IPAddress from, Func<T> work) => requests.Do(from, () => Do(work));

    public void Do(Action work) => Do(() => { work(); return true; });

    /// <summary>Runs the given work only once in the life of a world. Use this to add what an older world lacks, such as the rows of a new table.</summary>
    internal void Once(string name, Action work) => Do(() =>
    {
        if (Store.Find("setting", name) is not null) return;
        Store.Keep("setting", name, BSONObject.obj);
        work();
    });

    /// <summary>
    /// Starts the world's clock. Its lead over the machine's clock is the one from the last run, plus the given number of milliseconds. If the world was
    /// restored from a backup copy, it gets a new <see cref="Course"/>.
    /// </summary>
    private void GoOn(long more)
    {
        const string Kept = "course";
        var kept = Store.Find("setting", "clock");
        IsNew = kept is null;
        more = Math.Max(0, more);
        (ahead, lead, latest) = (kept.Long("ahead") + more, kept.Long("lead"), kept.Long("latest") + more);
        if (Store.Find("setting", Rescue.FromCopy) is not null)
        {
            Store.Remove("setting", Rescue.FromCopy);
            // The number is partly random: the machine's clock may have been wrong, so the same time can come twice.
            Store.Keep("setting", Kept, Row.Of(("began", kept.Long("latest")), ("number", Now + PlayerDatabase.Century + Random.Shared.Next())));
        }
        var course = Store.Find("setting", Kept);
        (Course, CourseBegan) = (course.Long("number"), course.Long("began"));
        NoteClock();
    }

    private void NoteClock()
    {
        noted = Now;
        Store.Keep("setting", "clock", Row.Of(("ahead", ahead), ("lead", lead), ("latest", noted)));
    }

    /// <summary>Makes a backup copy if the last one is old enough. Called only while somebody is playing, because nothing changes at other times.</summary>
    internal void CopyWhenDue() => copies?.MakeWhenDue();

    private long KeptMaskKey()
    {
        if (Store.Find("setting", "mask") is { } kept) return kept.Must("key").n;
        kept = Row.Of(("key", Random.Shared.NextInt64(1, long.MaxValue)));
        Store.Keep("setting", "mask", kept);
        return kept.Must("key").n;
    }

    public void Dispose()
    {
        if (ended) return;
        SmallTalk.Dispose();
        copies?.End();
        checkpoints.End();
        lock (turn)
        {
            ended = true;
            Store.Dispose();
        }
    }
}
