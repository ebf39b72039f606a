using System.Text;
using Quorvel.Engine;

namespace Quorvel.Client;

public partial class Database
{
    /// <summary>What the readable copies leave out.</summary>
    private static readonly string[] Secrets = ["password", "permKey", "memKey"];

    /// <summary>A tree whose numbers became unreadable with new keys. It is never stored.</summary>
    private volatile XSONObject outdated;

    /// <summary>To be called before an account's new keys are set: until its own tree is in place, no part is written.</summary>
    public virtual void beginNewKeys() => outdated = db;

    /// <summary>What was read of the tree is worth something only if this is still false afterwards.</summary>
    internal bool isOutdated => ReferenceEquals(db, outdated);

    /// <summary>Queues a job for each part, which writes its enciphered file if the part has changed.</summary>
    public virtual void writeToEncryptedFile()
    {
        foreach (var part in DatabasePart.All) writeToEncryptedFile(part.Name);
    }

    public virtual void writeToEncryptedFile(string name) => Nucleus.addGear(new Gear("method", writeToEncryptedFileThread, name));

    public virtual void writeToEncryptedFileThread(object name)
    {
        var part = (string)name;
        if (!saveOnce(part, Enciphered, () => saveEnciphered(part))) xDebug.LogError("writeToEncryptedFileThread 无法获取写入锁 " + part);
    }

    /// <summary>The same for the readable copies.</summary>
    public virtual void writeToFile()
    {
        foreach (var part in DatabasePart.All) writeToFile(part.Name);
    }

    public virtual void writeToFile(string name) => Nucleus.addGear(new Gear("method", writeToFileThread, name));

    public virtual void writeToFileThread(object name)
    {
        var part = (string)name;
        if (!saveOnce(part, Readable, () => saveReadable(part))) xDebug.LogError("writeToFileThread 无法获取写入锁 " + part);
    }

    /// <summary>
    /// Runs the save unless another job is at this file; then false is returned, and the other job looks once more
    /// for changes before it ends, so that the last change before the program closes is stored too.
    /// </summary>
    private bool saveOnce(string part, string busy, Action save)
    {
        var (locked, wanted) = (part + busy, part + busy + "Wanted");
        hashTable[wanted] = true;
        if (!hashTable.TryUpdate(locked, true, false)) return false;
        do
        {
            hashTable[wanted] = false;
            try
            {
                save();
            }
            catch (Exception exception)
            {
                XSONObject.setWritable(part, true);
                i.ExceptionHandler(exception);
            }
            hashTable[locked] = false;
        }
        while (hashTable[wanted] is true && hashTable.TryUpdate(locked, true, false));
        return true;
    }

    private void saveEnciphered(string part)
    {
        if (XSONObject.writeSignals?[part + "Writable"] != true) return;
        using var text = textOf(part, XSONObject.resetWritable, part == "playerInfo" ? keepSyncKeys : null);
        if (text is null) return;
        var line = i.r.encryptLine(text.Text);
        SafeFile.Write(Path.Combine(i.persistentPath, (string)hashTable[part + "Filename"]), line);
        JobArrays<byte>.Pool.Return(line.Array);
    }

    private void saveReadable(string part)
    {
        if (XSONObject.writeSignals?[part + "SourceWritable"] != true) return;
        using var text = textOf(part, XSONObject.resetSourceWritable);
        if (text is null) return;
        var content = new BSONObject(text.ToString());
        removeSecrets(content);
        SafeFile.Write(Path.Combine(i.persistentPath, (string)hashTable[part + "Sourcename"]), Encoding.UTF8.GetBytes(content.ToString(true) + "\n"));
    }

    private TextBuffer textOf(string part, Action<string> clearSignal, Action prepare = null)
    {
        var text = textsOf(
            () =>
            {
                prepare?.Invoke();
                return [part];
            },
            tree => tree.PrintPlain(),
            _ => clearSignal(part))[part];
        if (text is null) xDebug.LogError("写入数据不存在 " + part);
        return text;
    }

    /// <summary>Moves the keys of changes sent since the last save into the part, so that the server's echo of them isn't applied again.</summary>
    private void keepSyncKeys()
    {
        if (db?["playerInfo"] is not { } player || ReferenceEquals(db, outdated) || i.ramSynckeys.Count <= 0) return;
        if (player["syncKeys"] == null) player.SetField("syncKeys", XSONObject.obj);
        while (i.ramSynckeys.Count > 0)
        {
            var key = i.ramSynckeys.keys[0];
            var time = i.ramSynckeys[0].n;
            player["syncKeys"].SetField(key, time);
            i.ramSynckeys.RemoveField(key);
            Log.Error("本地增加syncKey 数据 " + key + " ts " + time);
        }
    }

    private static void removeSecrets(BSONObject tree)
    {
        foreach (var name in Secrets)
            while (tree.HasField(name)) tree.RemoveField(name);
        foreach (var child in tree.list)
            if (child is not null) removeSecrets(child);
    }
}
