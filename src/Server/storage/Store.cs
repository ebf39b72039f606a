using Microsoft.Data.Sqlite;
using Microsoft.Win32.SafeHandles;
using Quorvel.Client;
using Quorvel.Engine;
using SQLitePCL;

namespace Quorvel.Server;

/// <summary>
/// Stores trees in one file, each under its kind and id. Committed changes survive a crash of the process and, once <see cref="OnDisk"/> has finished, also a
/// power loss. Callers may change a tree that they have found, and must then call <see cref="Keep"/>, so that it's written.
/// </summary>
public sealed class Store : IDisposable
{
    private readonly string path;
    private readonly SqliteConnection owner, file, mover;
    private readonly SqliteCommand read;
    private readonly SqliteCommand remove;
    private readonly sqlite3_stmt write;
    private readonly Flushes flushes;
    private readonly SafeFileHandle whole;
    private readonly Dictionary<string, SqliteCommand> questions = [];

    private readonly TreesAtHand known = new();
    private readonly HashSet<(string Kind, string Id)> used = [];
    private readonly HashSet<(string Kind, string Id)> changed = [];
    private bool begun;

    /// <param name="mend">Repairs the file if necessary. At that time, nobody else has it open or can open it.</param>
    internal Store(string path, Action mend)
    {
        this.path = path;
        Faults = new Faults(Path.GetDirectoryName(path)!);
        // This keeps a second server out of the folder, because that one wouldn't see the changes that this one has only in memory.
        owner = Open(path + ".lock");
        try
        {
            Run(owner, "PRAGMA journal_mode = MEMORY; BEGIN EXCLUSIVE");
            mend();
            file = Beside();
            // SQLite's own comparisons ignore case only in English letters.
            file.CreateFunction("holds", static (string text, string part) => text.Contains(part, StringComparison.OrdinalIgnoreCase), isDeterministic: true);
            // In KB. This is enough to keep in memory what lists and searches need in a large world.
            Run("PRAGMA cache_size = -64000");
            // SQLite finds a tree by an index that holds only kinds and ids. If the table were WITHOUT ROWID, like those of older worlds, it would read whole trees on
            // the way.
            Run("CREATE TABLE IF NOT EXISTS trees(kind TEXT NOT NULL, id TEXT NOT NULL, tree TEXT NOT NULL, PRIMARY KEY(kind, id))");
            read = Command("SELECT tree FROM trees WHERE kind = $kind AND id = $id", "$kind", "$id");
            remove = Command("DELETE FROM trees WHERE kind = $kind AND id = $id", "$kind", "$id");
            mover = Beside();
            flushes = new Flushes(path + "-wal", Faults);
            SafeFile.HideFromOthers(path + "-wal");
            whole = File.OpenHandle(path, FileMode.Open, FileAccess.ReadWrite, FileShare.ReadWrite | FileShare.Delete);
            SqliteException.ThrowExceptionForRC(raw.sqlite3_prepare_v2(file.Handle, "INSERT INTO trees VALUES(?, ?, ?) ON CONFLICT DO UPDATE SET tree = excluded.tree", out write), file.Handle);
        }
        catch
        {
            mover?.Dispose();
            file?.Dispose();
            owner.Dispose();
            throw;
        }
    }

    public Faults Faults { get; }

    /// <summary>Opens one more connection to the same file, for work that takes a while, so that requests don't have to wait for it.</summary>
    internal SqliteConnection Beside()
    {
        var beside = Open(path);
        try
        {
            // After a power loss, a commit is either complete or not there. OnDisk says when it is on the disk. Checkpoints move the log into the file.
            // Whoever reads the file at the very moment of a commit may lock it for an instant, and the next commit has to wait for that.
            Run(beside, "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA fullfsync = ON; PRAGMA wal_autocheckpoint = 0; PRAGMA journal_size_limit = 64000000; PRAGMA busy_timeout = 2000");
            return beside;
        }
        catch
        {
            beside.Dispose();
            throw;
        }
    }

    public BSONObject? Find(string kind, string id)
    {
        used.Add((kind, id));
        if (known.Find((kind, id), out var tree)) return tree;
        // Unknown ids aren't kept in memory: strangers can ask for any number of them.
        if (Fill(read, kind, id).ExecuteScalar() is not string text) return null;
        known.Put((kind, id), tree = new BSONObject(text), text.Length);
        return tree;
    }

    /// <summary>Adds the tree, replaces it, or writes the changes that were made in it.</summary>
    public void Keep(string kind, string id, BSONObject? tree)
    {
        used.Add((kind, id));
        changed.Add((kind, id));
        known.Put((kind, id), tree);
    }

    public void Remove(string kind, string id) => Keep(kind, id, null);

    public List<string> Ids(string kind) => Ask("SELECT id FROM trees WHERE kind = $0 ORDER BY id", static row => row.GetString(0), kind);

    /// <summary>
    /// Finds all trees whose id is the given one, or begins with it and a space. This is fast: it searches the index kind by kind, and reads no tree.
    /// </summary>
    internal List<(string Kind, string Id)> Of(string id) => Ask("""
        WITH RECURSIVE kinds(kind) AS (SELECT min(kind) FROM trees UNION ALL SELECT (SELECT min(kind) FROM trees WHERE kind > kinds.kind) FROM kinds WHERE kinds.kind IS NOT NULL)
        SELECT trees.kind, id FROM kinds CROSS JOIN trees ON trees.kind = kinds.kind AND id >= $0 AND id < $0 || '!'
        """, static row => (row.GetString(0), row.GetString(1)), id);

    /// <summary>Raised when trees were written but not yet committed, so that whatever is derived from them gets into the same commit.</summary>
    internal event Action<IReadOnlyCollection<(string Kind, string Id)>>? Written;

    /// <summary>Runs a query and returns its rows. The query refers to the values as $0, $1 and so on.</summary>
    internal List<T> Ask<T>(string question, Func<SqliteDataReader, T> row, params ReadOnlySpan<object> values)
    {
        Write();
        if (!questions.TryGetValue(question, out var command)) questions[question] = command = Command(question);
        command.Parameters.Clear();
        for (var at = 0; at < values.Length; at++) command.Parameters.AddWithValue("$" + at, values[at]);
        var found = new List<T>();
        using var rows = command.ExecuteReader();
        while (rows.Read()) found.Add(row(rows));
        return found;
    }

    /// <summary>Changes a table other than "trees", in the same commit as the changes to trees.</summary>
    internal void Change(string order, params ReadOnlySpan<object> values)
    {
        if (!begun) Run("BEGIN");
        begun = true;
        Ask(order, static _ => 0, values);
    }

    /// <summary>How many commits and rollbacks there have been.</summary>
    internal long Turn { get; private set; }

    /// <summary>Raised after a rollback. Anything that was derived from the changes since the last commit must now be forgotten, too.</summary>
    internal event Action? TakenBack;

    /// <summary>Whether anything was changed since the last commit.</summary>
    internal bool HasChanges => begun || changed.Count > 0;

    internal void Commit()
    {
        Write();
        if (begun)
        {
            Run("COMMIT");
            flushes.Commits++;
        }
        begun = false;
        Turn++;
        used.Clear();
        known.Age();
    }

    /// <summary>
    /// Finishes when everything that was committed until now would survive a power loss. No reply is sent before that: a device saves what it gets, and must
    /// never be ahead of the server.
    /// </summary>
    internal Task OnDisk() => flushes.Next();

    /// <summary>Takes back everything since the last commit. Every tree that was used since then is forgotten, because it may be half changed.</summary>
    internal void Rollback()
    {
        changed.Clear();
        foreach (var key in used) known.Forget(key);
        used.Clear();
        // On a full disk, SQLite has already rolled everything back by itself.
        var isOpen = begun && raw.sqlite3_get_autocommit(file.Handle) == 0;
        begun = false;
        if (isOpen) Run("ROLLBACK");
        TakenBack?.Invoke();
        Turn++;
    }

    /// <summary>How many pages were written to the file's log since the start.</summary>
    internal long PagesWritten
    {
        get
        {
            raw.sqlite3_db_status(file.Handle, raw.SQLITE_DBSTATUS_CACHE_WRITE, out var pages, out _, 0);
            return pages;
        }
    }

    /// <summary>Moves what the log holds into the file. When nothing is left, the next commit writes over the log from the start.</summary>
    internal void Checkpoint() => Checkpoint(file);

    /// <summary>
    /// Does the same while requests are being answered. Its connection stays open: if somebody has deleted the file, opening it again would make a new one, and
    /// the log would be lost, too.
    /// </summary>
    internal void CheckpointBeside() => Checkpoint(mover);

    /// <summary>
    /// Flushes to the disk what checkpoints have moved into the file. Otherwise, the next checkpoint would have to do it, possibly while all requests wait.
    /// </summary>
    internal void FlushFile() => RandomAccess.FlushToDisk(whole);

    private static void Checkpoint(SqliteConnection file)
    {
        var result = raw.sqlite3_wal_checkpoint_v2(file.Handle, "main", raw.SQLITE_CHECKPOINT_PASSIVE, out _, out _);
        // On a busy machine, a commit may be in the middle of changing the log's index. Then nothing is moved, and the next call does it.
        if (result != raw.SQLITE_BUSY) SqliteException.ThrowExceptionForRC(result, file.Handle);
    }

    public void Dispose()
    {
        whole.Dispose();
        flushes.Dispose();
        write.Dispose();
        foreach (var command in (SqliteCommand[])[read, remove, .. questions.Values]) command.Dispose();
        mover.Dispose();
        file.Dispose();
        owner.Dispose();
    }

    /// <summary>Writes the changed trees and raises <see cref="Written"/>, but commits nothing yet.</summary>
    internal void Write()
    {
        if (changed.Count == 0) return;
        if (!begun) Run("BEGIN");
        begun = true;
        foreach (var key in changed)
            if (known.Find(key, out var tree) && tree is not null) Write(key.Kind, key.Id, tree);
            else Fill(remove, key.Kind, key.Id).ExecuteNonQuery();
        var written = changed.ToArray();
        changed.Clear();
        Written?.Invoke(written);
    }

    /// <summary>
    /// Writes a tree. SQLite reads the text directly from the buffer, because passing the text as a command's parameter would leave twice its size as garbage.
    /// </summary>
    private void Write(string kind, string id, BSONObject tree)
    {
        using var text = tree.ToBuffer();
        known.Put((kind, id), tree, text.Text.Length);
        raw.sqlite3_bind_text(write, 1, kind);
        raw.sqlite3_bind_text(write, 2, id);
        raw.sqlite3_bind_text16(write, 3, text.Text);
        raw.sqlite3_step(write);
        SqliteException.ThrowExceptionForRC(raw.sqlite3_reset(write), file.Handle);
    }

    private SqliteCommand Command(string text, params string[] parameters)
    {
        var command = file.CreateCommand();
        command.CommandText = text;
        foreach (var name in parameters) command.Parameters.Add(name, SqliteType.Text);
        return command;
    }

    private static SqliteCommand Fill(SqliteCommand command, params string[] values)
    {
        for (var i = 0; i < values.Length; i++) command.Parameters[i].Value = values[i];
        return command;
    }

    public void Run(string text) => Run(file, text);

    internal static void Run(SqliteConnection file, string text)
    {
        using var command = file.CreateCommand();
        command.CommandText = text;
        command.ExecuteNonQuery();
    }

    /// <summary>Opens a file. Commands wait up to two seconds for it, in case a process that is just ending still has it locked.</summary>
    private static SqliteConnection Open(string path)
    {
        var file = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false, DefaultTimeout = 2 }.ToString());
        file.Open();
        SafeFile.HideFromOthers(path);
        return file;
    }
}
