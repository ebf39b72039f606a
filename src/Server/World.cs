using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What the server knows. One piece of work at a time changes it, wholly or not at all.</summary>
public sealed class World : IDisposable
{
    private readonly Lock turn = new();
    private readonly Func<long> clock;
    private readonly long ahead;
    private readonly Task<string> tables = Task.Run(Tables.Sum);
    private bool working;

    /// <summary>A world that can't be read is closed again: its files can be moved away.</summary>
    internal static World Open(ServerSettings settings)
    {
        Directory.CreateDirectory(settings.Folder);
        var store = new Store(Path.Combine(settings.Folder, "world.db"));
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
        Store = store;
        ahead = Do(() => KeptAhead((long)settings.Ahead.TotalMilliseconds));
        Vault = new Vault(Path.Combine(settings.Folder, "server.key"));
        Players = new Players(this);
        Sessions = new Sessions(this);
        MaskKey = Do(KeptMaskKey);
        Brotherhoods = new Brotherhoods(this);
        BrotherhoodLife = new BrotherhoodLife(this);
        Wars = new Wars(this);
        Cities = new Cities(this);
        Council = new Council(this);
        Missions = new Missions(this);
        Raids = new Raids(this);
        Gifts = new Gifts(this);
        Chat = new ChatLink(this);
        SmallTalk = new SmallTalk(this);
        Arena = new Arena(this);
        RealTimeArenas = new Arenas(this);
        Geography = new GeographyTables(GeographyTables.PackagedKey);
    }

    /// <summary>The server's time, in milliseconds since 1970.</summary>
    public long Now => clock() + ahead;

    /// <summary>New players begin past the tutorial.</summary>
    internal bool ReadyCities { get; }

    /// <summary>Masks the geography's numbers in the clients' memory; the same for as long as the world lasts.</summary>
    internal long MaskKey { get; }

    /// <summary>Tells whether a device holds the tables of this run.</summary>
    internal string TablesSum => tables.Result;

    public Store Store { get; }
    public Players Players { get; }
    internal Brotherhoods Brotherhoods { get; }
    internal BrotherhoodLife BrotherhoodLife { get; }
    internal Wars Wars { get; }
    internal Cities Cities { get; }
    internal Council Council { get; }
    internal Missions Missions { get; }
    internal Raids Raids { get; }
    internal Gifts Gifts { get; }
    internal ChatLink Chat { get; }
    internal SmallTalk SmallTalk { get; }

    /// <summary>The list of single fights.</summary>
    internal Arena Arena { get; }

    /// <summary>The maps of the real-time war.</summary>
    internal Arenas RealTimeArenas { get; }

    internal Sessions Sessions { get; }
    internal Vault Vault { get; }
    internal GeographyTables Geography { get; }

    /// <summary>
    /// Everything that reads or changes the world runs in here. After an exception, nothing was changed. Work inside other work belongs to it.
    /// </summary>
    public T Do<T>(Func<T> work)
    {
        lock (turn)
        {
            if (working) return work();
            working = true;
            try
            {
                var result = work();
                Store.Commit();
                return result;
            }
            catch
            {
                Store.Rollback();
                throw;
            }
            finally
            {
                working = false;
            }
        }
    }

    public void Do(Action work) => Do(() => { work(); return true; });

    /// <summary>A clock that went back would undo what players have waited for.</summary>
    private long KeptAhead(long more)
    {
        var kept = Store.Find("setting", "clock") ?? Row.Of(("ahead", 0));
        if (more <= 0) return kept["ahead"].n;
        kept.SetField("ahead", kept["ahead"].n + more);
        Store.Keep("setting", "clock", kept);
        return kept["ahead"].n;
    }

    private long KeptMaskKey()
    {
        if (Store.Find("setting", "mask") is { } kept) return kept["key"].n;
        kept = Row.Of(("key", Random.Shared.NextInt64(1, long.MaxValue)));
        Store.Keep("setting", "mask", kept);
        return kept["key"].n;
    }

    public void Dispose()
    {
        SmallTalk.Dispose();
        lock (turn) Store.Dispose();
    }
}
