using System.Security.Cryptography;

namespace Quorvel.Client;

/// <summary>
/// Turns account passwords into the protected form in which they are stored, and back. A new password is protected with the key of the first
/// available store. To read a password back, the keys of all available stores are tried, because it may have been protected with any of them.
/// </summary>
public sealed class PasswordVault(params IKeyStore[] stores)
{
    private readonly Lock gate = new();
    private readonly Dictionary<IKeyStore, byte[]> keys = [];

    /// <summary>The stores whose key can't be read now, and those that couldn't store a new one.</summary>
    private readonly HashSet<IKeyStore> away = [], full = [];

    /// <summary>Uses the operating system's own store or, if that isn't available, key files.</summary>
    public static PasswordVault ofThisMachine(string dataFolder) => new([.. systemStores(dataFolder), .. filesOf(dataFolder)]);

    /// <summary>Uses only key files, not the system's store.</summary>
    public static PasswordVault ofFiles(string dataFolder) => new(filesOf(dataFolder));

    /// <summary>
    /// The key files are next to the data folder, so that a copy of the folder doesn't contain them. The last one is inside. It is used only if nothing can be
    /// written next to the folder, for example because the folder is a whole USB stick.
    /// </summary>
    private static IKeyStore[] filesOf(string dataFolder) =>
        [new KeyFile(Database.keyFile(dataFolder)), new KeyFile(Database.keyFile(dataFolder) + "2"), new KeyFile(Path.Combine(dataFolder, "inside.key"))];

    /// <summary>On Windows, the system encrypts the key files, so they can be inside the data folder.</summary>
    private static IKeyStore[] systemStores(string dataFolder) =>
        OperatingSystem.IsWindows() ? [.. keyFilesIn(dataFolder).Select(static file => new WindowsKeyStore(file))]
        : OperatingSystem.IsMacOS() ? [new MacKeyStore()]
        : [new LinuxKeyStore()];

    /// <summary>The folder's key files, and a new one for a computer that can't read them. They stay, because the computer that made them may need them again.</summary>
    public static List<string> keyFilesIn(string dataFolder)
    {
        List<string> files = [Path.Combine(dataFolder, "passwords.key")];
        while (File.Exists(files[^1])) files.Add(Path.Combine(dataFolder, $"passwords{files.Count + 1}.key"));
        return files;
    }

    /// <summary>See <see cref="IKeyStore.help"/>.</summary>
    public string help => stores[0].help;

    /// <summary>Asks the stores for their keys, which may take a moment, so that later calls don't wait.</summary>
    public void open()
    {
        foreach (var store in stores) keyOf(store);
    }

    /// <summary>
    /// Tries again to read the keys that are missing: a keyring may have been unlocked, or a key file restored. This may take a moment.
    /// </summary>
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
                // The store is still unavailable, which is already in the log.
            }
        }
    }

    public string protect(string password)
    {
        if (password == "") return "";
        if (stores.Select(store => keyOf(store) ?? newKey(store)).FirstOrDefault(key => key != null) is { } found) return SealedText.seal(password, found);
        // The stores may be able to keep a key later, so the next call tries them again.
        lock (gate) full.Clear();
        throw new IOException("No store on this machine can keep a key for the passwords");
    }

    /// <summary>The plain password, or null when the text is damaged or its key isn't available.</summary>
    public string reveal(string text)
    {
        if (text == "") return "";
        var plain = stores.Select(keyOf).Where(key => key != null).Select(key => SealedText.open(text, key)).FirstOrDefault(plain => plain != null);
        if (plain is null) keepRoom();
        return plain;
    }

    /// <summary>
    /// Keeps a missing key file from being replaced by a new one, because the player may restore it. This applies only to the first, so that
    /// new passwords can still be stored.
    /// </summary>
    private void keepRoom()
    {
        lock (gate) away.UnionWith(stores.OfType<KeyFile>().Take(1).Where(file => keyOf(file) is null));
    }

    private byte[] keyOf(IKeyStore store)
    {
        lock (gate)
        {
            if (!keys.TryGetValue(store, out var key)) keys[store] = key = tryTo(store, store.read, away);
            return key;
        }
    }

    /// <summary>
    /// Makes a new key, but only if the store has said that it has none: a key that can't be read now may be available again later.
    /// </summary>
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
