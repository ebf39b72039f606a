/*
 * Checks that stored passwords stay readable while places for keys come and go. A vault gets a
 * list of key stores, and the tests make those stores fail, fill up or belong to another computer
 * through two fakes, one in memory and one on disk. Most tests protect a text with one vault and
 * reveal it with a newly built one, so that only what the stores have kept can carry the key
 * across. The last two use real key files in a temporary folder.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class PasswordVaultTests
{
    private sealed class Store : IKeyStore
    {
        public byte[] Key;
        /// <summary>
        /// Locked makes both reading and writing fail, while Full stops only writing, so a full
        /// store can still report that it holds no key.
        /// </summary>
        public bool Locked, Full;

        public byte[] read() => Locked ? throw new IOException("locked") : Key;
        /// <summary>
        /// The exception is thrown before the assignment, so a failed write leaves the earlier key
        /// in place.
        /// </summary>
        public void write(byte[] key) => Key = Locked || Full ? throw new IOException("locked or full") : key;
    }

    /// <summary>A key file that only the computer that has written it can read.</summary>
    private sealed class BoundFile(string path, string computer) : IKeyStore
    {
        public byte[] read()
        {
            // A missing file gives null, but another computer's file throws below. The vault can
            // thus tell a free place from a key that it must not overwrite.
            if (!File.Exists(path)) return null;
            var content = File.ReadAllText(path).Split(' ');
            return content[0] == computer ? Convert.FromBase64String(content[1]) : throw new IOException($"This key belongs to the {content[0]} computer");
        }

        public void write(byte[] key) => File.WriteAllText(path, $"{computer} {Convert.ToBase64String(key)}");
    }

    [Theory]
    [InlineData("")]
    [InlineData("x")]
    [InlineData("密码 \"with\" signs")]
    public void A_protected_password_can_be_read_again(string password)
    {
        var vault = new PasswordVault(new Store());

        Assert.Equal(password, vault.reveal(vault.protect(password)));
        // Only the empty password may be stored as empty text.
        Assert.Equal(password == "", vault.protect(password) == "");
        // Two vaults with separate stores have different keys, and revealing a foreign text gives
        // null instead of an exception.
        Assert.Null(new PasswordVault(new Store()).reveal(new PasswordVault(new Store()).protect("x")));
    }

    [Fact]
    public void While_a_store_is_unavailable_its_key_is_kept_and_the_next_store_is_used()
    {
        var (system, file) = (new Store(), new Store());
        var before = new PasswordVault(system, file).protect("before");
        // The second store stays empty as long as the first one works.
        Assert.Null(file.Key);

        system.Locked = true;
        var meanwhile = new PasswordVault(system, file);
        Assert.Null(meanwhile.reveal(before));
        var during = meanwhile.protect("during");

        system.Locked = false;
        var after = new PasswordVault(system, file);
        // The key of "before" is in the first store and that of "during" in the second, so this
        // vault must try both.
        Assert.Equal(("before", "during"), (after.reveal(before), after.reveal(during)));
    }

    [Fact]
    public void Passwords_stored_before_and_after_a_disk_was_full_can_all_be_read()
    {
        var (locked, file) = (new Store(), new Store { Full = true });
        var before = new PasswordVault(locked).protect("before");
        locked.Locked = true;
        var vault = new PasswordVault(locked, file);
        // With one store locked and the other full, no key can be kept, so protecting must fail
        // rather than return a text that nobody could read later.
        Assert.Throws<IOException>(() => vault.protect("now"));

        (locked.Locked, file.Full) = (false, false);
        // This is the same vault that has just failed: it must try its stores again.
        var now = vault.protect("now");
        var next = new PasswordVault(locked, file);
        Assert.Equal(("before", "now"), (next.reveal(before), next.reveal(now)));
    }

    [Fact]
    public void Each_computer_that_a_folder_comes_to_protects_its_passwords_and_can_read_them_when_the_folder_returns()
    {
        using var folder = new TemporaryFolder();
        var unprotected = new Store();
        string[] computers = ["first", "second", "third"];

        // ToList runs the lazy query now. Without it, nothing would be protected yet when the next
        // line looks at the fallback store.
        var stored = computers.Select(computer => On(computer).protect(computer)).ToList();

        Assert.Null(unprotected.Key);
        Assert.Equal(computers, computers.Zip(stored, (computer, text) => On(computer).reveal(text)));
        Assert.Null(On("second").reveal(stored[0]));

        // Each call lists the key files anew and puts the shared in-memory store last, where a key
        // lands only if no file takes it.
        PasswordVault On(string computer) => new([.. PasswordVault.keyFilesIn(folder.Path).Select(file => new BoundFile(file, computer)), unprotected]);
    }

    [Fact]
    public void If_no_key_can_be_stored_next_to_the_data_folder_it_is_stored_inside()
    {
        using var folder = new TemporaryFolder();
        var data = Path.Combine(folder.Path, "stick");
        // Folders in the places of the key files keep them from being written.
        foreach (var name in new[] { "stick", "stick.key", "stick.key2" }) Directory.CreateDirectory(Path.Combine(folder.Path, name));

        // The revealing vault is created before the protecting one, because C# evaluates the
        // target of a call before its arguments.
        Assert.Equal("secret", PasswordVault.ofFiles(data).reveal(PasswordVault.ofFiles(data).protect("secret")));
    }

    [Fact]
    public void Only_the_owner_of_the_key_file_can_read_it()
    {
        using var folder = new TemporaryFolder();
        var path = Path.Combine(folder.Path, "key");
        new KeyFile(path).write([1, 2, 3]);

        Assert.Equal([1, 2, 3], new KeyFile(path).read());
        // Unix file modes can't be read on Windows, where GetUnixFileMode throws.
        if (!OperatingSystem.IsWindows()) Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(path));
    }
}
