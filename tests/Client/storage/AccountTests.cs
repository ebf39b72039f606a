/*
 * Checks how a player's identity and password are kept in auth.db and in the preference
 * localAccounts. Each test gets its own temporary folder: the constructor opens the preferences
 * there before it builds the account, and Dispose saves them before the folder goes. Tests usually
 * write through one Database and read through a second one on the same folder, which plays the
 * part of the next start.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class AccountTests : IDisposable
{
    private readonly TemporaryFolder temporary = new();
    private readonly AskedKeys link = new();
    private readonly StoredAccount account;
    private readonly Database d;

    public AccountTests()
    {
        Preferences.Open(temporary.Path);
        account = new StoredAccount(Path.Combine(temporary.Path, "data"), link);
        d = account.Database;
    }

    public void Dispose()
    {
        account.Dispose();
        Preferences.Save();
        temporary.Dispose();
    }

    private sealed class AskedKeys : RemoteDatabaseX
    {
        /// <summary>
        /// Requests are appended, so an empty string proves that none was made, and a repeated
        /// request would show up as extra text.
        /// </summary>
        public string Asked = "";
        public override void getKeys(BSONObject par) => Asked += par.ToString();
    }

    /// <summary>
    /// Parses the preference anew at each access. Changing a returned tree therefore has no effect
    /// until it is written back with Preferences.Set.
    /// </summary>
    private static BSONObject Known => new(Preferences.GetText("localAccounts"));

    [Fact]
    public void The_account_file_identifies_the_player_and_hides_the_password()
    {
        using var log = new LogLines();
        account.Register();
        d.writeAuthToFile();
        var text = FileIO.readFromFile("auth.db");

        // Nothing was set in this second instance, so what it knows after the load comes from the
        // disk. It shares the link, so its request for keys ends up in Asked.
        var next = new StoredAccount(account.Folder, link).Database;
        next.initFromEncryptedFile();

        Assert.Matches("^\\{\"uuid\":\"id-1\",\"username\":\"安娜\",\"password\":\"[^\"]+\"\\}\n$", text);
        // Looks only for the end of the password, because the quote in its middle could be escaped
        // in different ways and hide a match.
        Assert.DoesNotContain("cret", text);
        // The password in memory is se\"cret including the backslash, so it is held in its escaped
        // form. The request for keys contains the same characters unchanged.
        Assert.Equal(("id-1", "安娜", "se\\\"cret"), (next.uuid, next.username, next.password));
        Assert.Equal("{\"uuid\":\"id-1\",\"password\":\"se\\\"cret\"}", link.Asked);
        Assert.Equal(["uuid", "username", "password", "prefix"], Known["id-1"].keys);
        Assert.Equal("quorvel", Known["id-1"]["prefix"].str);
        Assert.Contains("设置默认uuid id-1 存储 {\"uuid\":\"id-1\",\"username\":\"安娜\",\"password\":\"***\",\"prefix\":\"quorvel\"}", log.Errors);
        Assert.DoesNotContain(log.Errors, line => line.Contains(Known["id-1"]["password"].str));
    }

    [Fact]
    public void The_list_of_accounts_is_updated_with_a_changed_account()
    {
        d.setDefaultAccount("first", "old", "a");
        var accounts = Known;
        // This entry has a prefix of its own and an empty password. The update must replace the
        // name and the password but leave the prefix alone.
        accounts.SetField("second", new BSONObject("{\"username\":\"two\",\"password\":\"\",\"prefix\":\"second\",\"uuid\":\"second\"}"));
        Preferences.Set("localAccounts", accounts.ToString());

        d.setDefaultAccount("second", "renamed", "b");
        var stored = Preferences.GetText("localAccounts");
        // Repeating known values must not change a single character of the preference. As the text
        // contains the enciphered passwords, enciphering an unchanged password to a different
        // result would fail the test too.
        d.setDefaultAccount("second", "renamed", "b");
        d.setDefaultAccount("first", "old", "a");

        Assert.Equal(stored, Preferences.GetText("localAccounts"));
        Assert.Equal(("old", "renamed", "second"), (Known["first"]["username"].str, Known["second"]["username"].str, Known["second"]["prefix"].str));
        Assert.Equal("b", d.vault.reveal(Known["second"]["password"].str));
    }

    [Theory]
    [InlineData("")]
    [InlineData("{\"uuid\":\"id-1\",\"username\":\"x\"}")]
    [InlineData("{\"uuid\":\"id-1\",\"username\":\"x\",\"password\":\"AAAA\"}")]
    [InlineData("{\"uuid\":\"id-1\",\"username\":\"x\",\"password\":\"a key that was lost, 40 bytes and more +/==\"}")]
    public void With_an_unreadable_account_file_no_account_is_known(string content)
    {
        File.WriteAllText(Path.Combine(account.Folder, "auth.db"), content);
        (d.uuid, d.username, d.password) = ("other", "other", "other");

        // The three fields hold "other" here, so the empty strings expected below prove that a
        // failed load clears them.
        d.initFromEncryptedFile();

        Assert.Equal(("", "", "", ""), (d.uuid, d.username, d.password, link.Asked));
        Assert.False(Preferences.Has("localAccounts"));
    }

    [Fact]
    public void A_player_whose_key_file_is_missing_for_a_while_keeps_his_folder_when_somebody_else_registers()
    {
        account.Register();
        d.writeAuthToFile();
        // From here on, auth.db is the only record of the first account.
        Preferences.Remove("localAccounts");
        var key = account.Folder + ".key";
        File.Move(key, key + ".away");

        var later = new StoredAccount(account.Folder, link).Database;
        // The first key file has been moved away, so this vault can't reveal the old password. The
        // second path lets it protect the password of the newcomer.
        later.vault = new PasswordVault(new KeyFile(key), new KeyFile(key + "2"));
        later.readAuthFromFile();
        // The name can be read without the key. It is kept in lockedAccount, while the empty uuid
        // shows that nobody is logged in.
        Assert.Equal(("", "安娜"), (later.uuid, later.lockedAccount));
        later.db = new XSONObject("{\"playerInfo\":{\"uuid\":\"id-2\",\"username\":\"new\",\"password\":\"p\",\"isAuto\":true}}");
        later.writeAuthToFile();
        later.setDefaultAccount("id-2", "new", "p");
        // The entry for id-1 is back although the preference was removed. It keeps the main
        // folder, and the newcomer gets a folder named after his uuid.
        Assert.Equal(("quorvel", "id-2"), (Known["id-1"]["prefix"].str, Known["id-2"]["prefix"].str));
        Assert.Equal((false, true), (Known["id-1"].HasField("isAuto"), Known["id-2"].HasField("isAuto")));
        Assert.Equal(Path.Combine(account.Folder, "id-2"), later.i.persistentPath);
        later.readAuthFromFile();
        Assert.Equal(("id-2", "p"), (later.uuid, later.password));

        // The missing key file is restored, and both accounts can be used.
        File.Move(key + ".away", key);
        // The password of id-2 was enciphered while the first key was missing, and must stay
        // readable now that this key is back.
        later.vault.reopen();
        Assert.Equal("p", later.vault.reveal(Known["id-2"]["password"].str));
        // An empty prefix leads back to the main folder, where the auth.db of id-1 has been left
        // untouched.
        later.i.useFolder("");
        later.readAuthFromFile();
        Assert.Equal(("id-1", "se\\\"cret", null), (later.uuid, later.password, later.lockedAccount));
    }

    [Fact]
    public void Accounts_have_plain_folder_names()
    {
        Assert.Equal(account.Folder, FileIO.accountFolder(account.Folder, ""));
        Assert.Equal(account.Folder, FileIO.accountFolder(account.Folder, "quorvel"));
        var own = FileIO.accountFolder(account.Folder, "3f2a-B_9");
        Assert.Equal(Path.Combine(account.Folder, "3f2a-B_9"), own);
        Assert.True(Directory.Exists(own));
        // A rooted name such as "/tmp" would make Path.Combine drop the main folder, and ".."
        // would leave it.
        Assert.All(new[] { "..", "a/b", "a\\b", "/tmp", "a.b", "é" }, name => Assert.Throws<ArgumentException>(() => FileIO.accountFolder(account.Folder, name)));
    }
}
