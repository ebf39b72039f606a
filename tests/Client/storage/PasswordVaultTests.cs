using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class PasswordVaultTests
{
    private sealed class Store : IKeyStore
    {
        public byte[] Key;
        public bool Locked, Full;

        public byte[] read() => Locked ? throw new IOException("locked") : Key;
        public void write(byte[] key) => Key = Locked || Full ? throw new IOException("locked or full") : key;
    }

    [Theory]
    [InlineData("")]
    [InlineData("x")]
    [InlineData("密码 \"with\" signs")]
    public void A_protected_password_can_be_read_again(string password)
    {
        var vault = new PasswordVault(new Store());

        Assert.Equal(password, vault.reveal(vault.protect(password)));
        Assert.Equal(password == "", vault.protect(password) == "");
        Assert.Null(new PasswordVault(new Store()).reveal(new PasswordVault(new Store()).protect("x")));
    }

    [Fact]
    public void While_a_store_is_unavailable_its_key_is_kept_and_the_next_store_is_used()
    {
        var (system, file) = (new Store(), new Store());
        var before = new PasswordVault(system, file).protect("before");
        Assert.Null(file.Key);

        system.Locked = true;
        var meanwhile = new PasswordVault(system, file);
        Assert.Null(meanwhile.reveal(before));
        var during = meanwhile.protect("during");

        system.Locked = false;
        var after = new PasswordVault(system, file);
        Assert.Equal(("before", "during"), (after.reveal(before), after.reveal(during)));
    }

    [Fact]
    public void Passwords_stored_before_and_after_a_disk_was_full_can_all_be_read()
    {
        var (locked, file) = (new Store(), new Store { Full = true });
        var before = new PasswordVault(locked).protect("before");
        locked.Locked = true;
        var vault = new PasswordVault(locked, file);
        Assert.Throws<IOException>(() => vault.protect("now"));

        (locked.Locked, file.Full) = (false, false);
        var now = vault.protect("now");
        var next = new PasswordVault(locked, file);
        Assert.Equal(("before", "now"), (next.reveal(before), next.reveal(now)));
    }

    [Fact]
    public void Only_the_owner_of_the_key_file_can_read_it()
    {
        using var folder = new TemporaryFolder();
        var path = Path.Combine(folder.Path, "key");
        new KeyFile(path).write([1, 2, 3]);

        Assert.Equal([1, 2, 3], new KeyFile(path).read());
        if (!OperatingSystem.IsWindows()) Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(path));
    }
}
