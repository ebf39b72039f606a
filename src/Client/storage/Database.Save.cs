using System.Collections;
using System.Text;
using Quorvel.Engine;

namespace Quorvel.Client;

public partial class Database
{
    /// <summary>
    /// The fields that are left out when a readable copy of a part is saved. The only exception is the player's own password, which the copy contains in
    /// protected form.
    /// </summary>
    private static readonly string[] Secrets = ["password", "permKey", "memKey"];

    /// <summary>Held while files are written, so that only one save runs at a time.</summary>
    private readonly Lock writing = new();

    /// <summary>Seconds between two attempts to save while that fails.</summary>
    private const double RetryPause = 3;

    private Routine savingAgain;

    /// <summary>Whether the last save failed, for example because the disk is full or was unplugged. The latest changes are then only in memory.</summary>
    public volatile bool isUnsaved;

    /// <summary>Whether a save is queued but hasn't begun. Changes made before it begins will be stored, too.</summary>
    private volatile bool saveWaits;

    /// <summary>A tree whose numbers can't be read anymore because the keys have changed. It is never stored.</summary>
    private volatile XSONObject outdated;

    /// <summary>Must be called before an account's folder is opened or its new keys are set. No part is written until the account's own tree is in place.</summary>
    public virtual void beginNewKeys() => outdated = db;

    /// <summary>
    /// Whether the present tree's numbers can no longer be read. Check this after reading from the tree: if it's true, discard what was read.
    /// </summary>
    internal bool isOutdated => ReferenceEquals(db, outdated);

    /// <summary>Queues a save of everything that has changed, unless one is already waiting.</summary>
    public virtual void writeToEncryptedFile()
    {
        if (!Interlocked.Exchange(ref saveWaits, true)) Nucleus.addGear(new Gear("method", writeChanges));
    }

    /// <summary>Saves the part, and everything else that has changed: otherwise a payment could be stored without the thing that was bought.</summary>
    public virtual void writeToEncryptedFile(string name) => writeToEncryptedFile();

    /// <summary>
    /// Stores all changed parts as they are at one moment. If the program is killed, either all of these changes are stored or none. When
    /// this returns, everything is stored. A thread that holds <see cref="gate"/> must never call this or any other method here that writes files.
    /// </summary>
    public virtual void writeChanges()
    {
        var parts = DatabasePart.All.Select(part => part.Name).ToArray();
        save(parts, Enciphered, () =>
        {
            saveWaits = false;
            lock (gate) i.t?.update();
            saveEnciphered(parts);
            isUnsaved = false;
        });
    }

    /// <summary>Writes only this part, if it has changed.</summary>
    public virtual void writeToEncryptedFileThread(object name)
    {
        var part = (string)name;
        if (isBusy(part, Enciphered)) xDebug.LogError("writeToEncryptedFileThread 无法获取写入锁 " + part);
        else save([part], Enciphered, () => saveEnciphered(part));
    }

    /// <summary>Queues a job for each part, which writes its readable copy if the part has changed.</summary>
    public virtual void writeToFile()
    {
        foreach (var part in DatabasePart.All) writeToFile(part.Name);
    }

    public virtual void writeToFile(string name) => Nucleus.addGear(new Gear("method", writeToFileThread, name));

    public virtual void writeToFileThread(object name)
    {
        var part = (string)name;
        if (isBusy(part, Readable)) xDebug.LogError("writeToFileThread 无法获取写入锁 " + part);
        else save([part], Readable, () => saveReadable(part));
    }

    /// <summary>
    /// True while another job is writing this file. That job then looks for changes again before it
    /// ends, so that even the last change before the program closes is stored.
    /// </summary>
    private bool isBusy(string part, string busy)
    {
        hashTable[part + busy + Wanted] = true;
        return hashTable[part + busy] is true;
    }

    private void save(string[] parts, string busy, Action write)
    {
        lock (writing)
            do
            {
                foreach (var part in parts) (hashTable[part + busy + Wanted], hashTable[part + busy]) = (false, true);
                try
                {
                    write();
                }
                catch (Exception exception)
                {
                    if (!isUnsaved) i.ExceptionHandler(exception);
                    if (exception is IOException or UnauthorizedAccessException) noteFailure();
                }
                foreach (var part in parts) hashTable[part + busy] = false;
            }
            while (parts.Any(part => hashTable[part + busy + Wanted] is true));
    }

    private void noteFailure()
    {
        isUnsaved = true;
        i.Stage.Post(() =>
        {
            if (savingAgain is null or { Finished: true }) savingAgain = i.Run(saveAgain());
        });
    }

    /// <summary>
    /// Saves again until that succeeds, even if the player does nothing more. He is told once, after the second failure: another program may have locked a file
    /// for a moment.
    /// </summary>
    private IEnumerator saveAgain()
    {
        for (var attempt = 1; isUnsaved; attempt++)
        {
            yield return Wait.Seconds(RetryPause);
            if (attempt == 2 && isUnsaved) tellUnsaved();
            i.syncLocalDBThread();
        }
    }

    /// <summary>If the last save has failed, saves again until that succeeds or the player, who is asked each time, quits anyway.</summary>
    public void saveAtEnd(Func<bool> triesAgain)
    {
        while (isUnsaved && triesAgain()) writeChanges();
    }

    internal void tellUnsaved() => i.u.popInfo(i.tellOfFolder("CityUnsaved"));

    private void saveEnciphered(params string[] parts)
    {
        var texts = textsOf(
            () =>
            {
                var changed = Array.FindAll(parts, part => XSONObject.writeSignals?[part + "Writable"] == true);
                if (changed.Contains("playerInfo")) keepSyncKeys();
                return changed;
            },
            tree => tree.PrintPlain(),
            taken => { foreach (var part in taken.Keys) XSONObject.resetWritable(part); });
        try
        {
            files.Replace(linesOf(texts));
        }
        catch
        {
            foreach (var part in texts.Keys) XSONObject.setWritable(part, true);
            throw;
        }
        finally
        {
            foreach (var text in texts.Values) text?.Dispose();
        }
    }

    private IEnumerable<(string File, ArraySegment<byte> Line)> linesOf(Dictionary<string, TextBuffer> texts)
    {
        foreach (var (part, text) in texts)
        {
            if (text is null)
            {
                xDebug.LogError("写入数据不存在 " + part);
                continue;
            }
            var line = i.r.encryptLine(text.Text);
            yield return ((string)hashTable[part + "Filename"], line);
            JobArrays<byte>.Pool.Return(line.Array);
        }
    }

    private void saveReadable(string part)
    {
        if (XSONObject.writeSignals?[part + "SourceWritable"] != true) return;
        var text = textsOf(() => [part], tree => tree.ToPlainString(), _ => XSONObject.resetSourceWritable(part))[part];
        if (text is null)
        {
            xDebug.LogError("写入数据不存在 " + part);
            return;
        }
        try
        {
            var content = new BSONObject(text);
            var password = part == "playerInfo" ? textOf(content, "password") : null;
            removeSecrets(content);
            if (password is not null) content.SetField("password", vault.protect(password));
            SafeFile.Write(Path.Combine(i.persistentPath, (string)hashTable[part + "Sourcename"]), Encoding.UTF8.GetBytes(content.ToString(true) + "\n"));
        }
        catch
        {
            XSONObject.setWritable(part, true);
            throw;
        }
    }

    /// <summary>
    /// The server reports what the player has spent elsewhere, such as on another device. Each report has a key. This puts the latest keys
    /// into "playerInfo", so that the game never deducts the same amount twice, even if a report is sent again.
    /// </summary>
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
