using System.Security.Cryptography;

namespace Quorvel.Client;

/// <summary>
/// Turns account passwords into the protected form in which they are stored, and back.
/// New texts are protected with the key of the first available store; a text is read with whichever key fits,
/// so a store that is away for a while loses nothing.
/// </summary>
public sealed class PasswordVault(params IKeyStore[] stores)
{
    private readonly Lock gate = new();
    private readonly Dictionary<IKeyStore, byte[]> keys = [];

    /// <summary>Stores whose key can't be read now, and those that couldn't take one.</summary>
    private readonly HashSet<IKeyStore> away = [], full = [];

    /// <summary>The operating system's own store, and files for machines where that isn't at hand.</summary>
    public static PasswordVault ofThisMachine(string dataFolder)
    {
        var file = Database.keyFile(dataFolder);
        return new([.. systemStores(dataFolder, file), .. filesOf(file)]);
    }

    /// <summary>Leaves the system's store alone.</summary>
    public static PasswordVault ofFiles(string keyFile) => new(filesOf(keyFile));

    private static IKeyStore[] filesOf(string keyFile) => [new KeyFile(keyFile), new KeyFile(keyFile + "2")];

    /// <summary>
    /// Windows enciphers the file, so that it may lie among the game's own. It used to lie next to
    /// their folder, where not every user may write.
    /// </summary>
    private static IKeyStore[] systemStores(string dataFolder, string keyFile) =>
        OperatingSystem.IsWindows() ? [new WindowsKeyStore(Path.Combine(dataFolder, "passwords.key")), new WindowsKeyStore(keyFile + ".protected")]
        : OperatingSystem.IsMacOS() ? [new MacKeyStore()]
        : [new LinuxKeyStore()];

    /// <summary>Asks the stores for their keys, which may take a moment, so that later calls don't wait.</summary>
    public void open()
    {
        foreach (var store in stores) keyOf(store);
    }

    /// <summary>Asks the stores that had no key once more: a keyring may have been unlocked, or a file put back. This takes a moment, too.</summary>
    public void reopen()
    {
        foreach (var store in stores)
        {
            lock (gate)
                if (keys.GetValueOrDefault(store) is not null) continue;
            try
            {
                if (store.read() is not { Length: SealedText.KeySize } key) continue;
                lock (gate) keys[store] = key;
            }
            catch (Exception)
            {
                // Still away, as the log has said.
            }
        }
    }

    public string protect(string password)
    {
        if (password == "") return "";
        if (stores.Select(store => keyOf(store) ?? newKey(store)).FirstOrDefault(key => key != null) is { } found) return SealedText.seal(password, found);
        // Next time there may be room.
        lock (gate) full.Clear();
        throw new IOException("No store on this machine keeps the key for stored passwords");
    }

    /// <summary>The plain password, or null when the text is damaged or its key can't be had.</summary>
    public string reveal(string text)
    {
        if (text == "") return "";
        var plain = stores.Select(keyOf).Where(key => key != null).Select(key => SealedText.open(text, key)).FirstOrDefault(plain => plain != null);
        if (plain is null) keepRoom();
        return plain;
    }

    /// <summary>Keeps new key files from taking the place of missing ones, which may be put back.</summary>
    private void keepRoom()
    {
        lock (gate) away.UnionWith(stores.SkipLast(1).OfType<KeyFile>().Where(file => keyOf(file) is null));
    }

    private byte[] keyOf(IKeyStore store)
    {
        lock (gate)
        {
            if (!keys.TryGetValue(store, out var key)) keys[store] = key = tryTo(store, store.read, away);
            return key;
        }
    }

    /// <summary>Makes a key only where the store said that it has none: one that can't be read now may come back.</summary>
    private byte[] newKey(IKeyStore store)
    {
        lock (gate)
        {
            if (away.Contains(store) || full.Contains(store)) return null;
            var key = RandomNumberGenerator.GetBytes(SealedText.KeySize);
            return keys[store] ??= tryTo(store, () =>
            {
                store.write(key);
                return store.read().AsSpan().SequenceEqual(key) ? key : null;
            }, full);
        }
    }

    private static byte[] tryTo(IKeyStore store, Func<byte[]> work, HashSet<IKeyStore> failed)
    {
        try
        {
            return work() is { Length: SealedText.KeySize } key ? key : null;
        }
        catch (Exception exception)
        {
            failed.Add(store);
            xDebug.LogError($"{store.GetType().Name} is not at hand: {exception.Message}");
            return null;
        }
    }
}
