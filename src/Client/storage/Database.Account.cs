using System.Text;
using Quorvel.Engine;

namespace Quorvel.Client;

public partial class Database
{
    internal const string AccountFile = "auth.db";

    /// <summary>Protects the passwords of this device's accounts.</summary>
    public PasswordVault vault;

    /// <summary>The full path of the account file; null until the program has written the file for the first time since it started.</summary>
    public string path;

    /// <summary>The account file's content as last read.</summary>
    public XSONObject auth;

    /// <summary>
    /// The name of this folder's account if its password can't be read, because a
    /// keyring is locked or a key file is missing. Otherwise null.
    /// </summary>
    public string lockedAccount;

    /// <summary>
    /// The name of this folder's account if the server refuses it, because it is on a
    /// different server or has a new password. Otherwise null.
    /// </summary>
    public string refusedAccount;

    /// <summary>One of this device's accounts, if none of them is on the server that the game has reached; otherwise null.</summary>
    public BSONObject absentAccount;

    /// <summary>The file that holds the key to the stored passwords if the system has no key store. It is next to the data folder.</summary>
    internal static string keyFile(string dataFolder) => Path.TrimEndingDirectorySeparator(dataFolder) + ".key";

    /// <summary>
    /// The first stage of the start: finds out from the account file who is playing, and asks the server for the account's keys.
    /// </summary>
    public virtual void initFromEncryptedFile()
    {
        readAuthFromFile();
        if (uuid == "") return;
        i.r.getKeys(Row.Of(("uuid", uuid), ("password", password)));
    }

    /// <summary>
    /// Reads the account file. If it is damaged or missing, the account is taken from the device's list of accounts, and the file is written anew: a guest doesn't
    /// know his password, so he couldn't log in again. If the list doesn't help either, the id, the name and the password stay empty.
    /// </summary>
    public virtual void readAuthFromFile()
    {
        auth = new XSONObject(FileIO.readFromFile(AccountFile));
        (uuid, username, password, lockedAccount, refusedAccount, absentAccount) = ("", "", "", null, null, null);
        var listed = listedAccount();
        if (takeAccount(auth) || takeAccount(listed))
        {
            setDefaultAccount(uuid, username, password);
            if (!isWhole(auth)) FileIO.writeStringToFile(record(uuid, username, password).ToString(), AccountFile);
            return;
        }
        Log.Error("The account file can't be read back: " + textOf(auth, "uuid"));
        if (isWhole(auth) || isWhole(listed)) lockedAccount = textOf(auth, "username") ?? textOf(listed, "username");
    }

    /// <summary>Whether the locked account's password can be read by now.</summary>
    internal bool canReadPassword => new[] { textOf(auth, "password"), textOf(listedAccount(), "password") }.Any(text => text is not null && vault.reveal(text) is not null);

    /// <summary>The same as <see cref="owner"/>, but null if the account file names a different account.</summary>
    private BSONObject listedAccount() => owner is { } account && (textOf(auth, "uuid") ?? textOf(account, "uuid")) == textOf(account, "uuid") ? account : null;

    /// <summary>The account that uses this folder according to the device's list of accounts, or null.</summary>
    internal BSONObject owner => knownAccounts().list.FirstOrDefault(account => textOf(account, "prefix") == folder);

    private bool takeAccount<T>(TreeNode<T> record) where T : TreeNode<T>, new()
    {
        if (!isWhole(record) || vault.reveal(textOf(record, "password")) is not { } plain) return false;
        (uuid, username, password) = (textOf(record, "uuid"), textOf(record, "username"), plain);
        return true;
    }

    private static bool isWhole<T>(TreeNode<T> record) where T : TreeNode<T>, new() =>
        record is not null && textOf(record, "uuid") is { Length: > 0 } && textOf(record, "username") is not null && textOf(record, "password") is not null;

    public virtual void writeAuthToFile()
    {
        var player = db["playerInfo"];
        var id = player["uuid"].str;
        openFolder(id);
        str = record(id, player["username"].str, player["password"].str).ToString();
        path = Path.Combine(i.persistentPath, AccountFile);
        SafeFile.Write(path, Encoding.UTF8.GetBytes(str + "\n"));
    }

    /// <summary>Puts the account of the present folder on the device's list, or brings its record there up to date.</summary>
    public void setDefaultAccount(string authUUID, string name, string password)
    {
        var player = db?["playerInfo"];
        var isGuest = textOf(player, "uuid") == authUUID ? player.Flag("isAuto") : knownAccounts()[authUUID]?.HasField("isAuto") == true;
        if (knownAccounts()[authUUID] is { } known && textOf(known, "username") == name && known.HasField("isAuto") == isGuest
            && vault.reveal(textOf(known, "password") ?? "") == password) return;
        var account = record(authUUID, name, password);
        // Mark a guest's account: nobody knows its password, so the player must confirm before it is removed from the list.
        if (isGuest) account.SetField("isAuto", true);
        enter(account);
    }

    /// <summary>Records in the device's list that the account is on the current server. Called when the server has accepted the account.</summary>
    internal void settle(string id)
    {
        var (accounts, server) = (knownAccounts(), i.r.serverKey);
        if (server == "" || accounts[id] is not { } account) return;
        KnownServers.Note(i.serverPlace, server);
        var known = textOf(account, "server") ?? "";
        if (!known.Contains(server))
        {
            account.SetField("server", $"{known} {server}".Trim());
            Preferences.Set("localAccounts", accounts.ToString());
        }
        Preferences.Save();
    }

    /// <summary>Stores another account, in a folder of its own. False if the device already has it with this password.</summary>
    public virtual bool addAccount(string id, string name, string password)
    {
        if (knownAccounts()[id] is { } known && vault.reveal(textOf(known, "password") ?? "") == password) return false;
        var (added, place) = (record(id, name, password), folderFor(id, id));
        SafeFile.Write(Path.Combine(FileIO.accountFolder(i.dataFolder, place), AccountFile), Encoding.UTF8.GetBytes(added + "\n"));
        enter(added, place);
        return true;
    }

    /// <summary>Switches to the folder of the account that is about to play, so that no other account's files are overwritten.</summary>
    public virtual void openFolder(string id)
    {
        (lockedAccount, refusedAccount, absentAccount) = (null, null, null);
        var place = folderFor(id, FileIO.FirstAccount);
        if (place == folder) return;
        listOwner();
        changeFolder(place);
    }

    /// <summary>
    /// Adds the account that is named in this folder's account file to the device's list if it is missing there.
    /// It is missing if its password couldn't be read or the list was lost.
    /// </summary>
    internal void listOwner()
    {
        var file = new BSONObject(FileIO.readFromFile(AccountFile));
        if (isWhole(file) && !knownAccounts().HasField(textOf(file, "uuid"))) enter(file);
    }

    /// <summary>Switches to a different account's folder. From then on, all of the account's files are read and written there.</summary>
    internal void changeFolder(string place)
    {
        lock (writing)
        {
            i.useFolder(place);
            SafeFile.CleanUp(i.persistentPath);
            files = new SavedFiles(i.persistentPath);
        }
    }

    /// <summary>
    /// If the device's list of accounts was lost, makes a new one from the account files. A guest could never reach his city again without the list, unless it is
    /// in the data folder itself.
    /// </summary>
    internal static void restoreList(string dataFolder)
    {
        if (Preferences.Has("localAccounts")) return;
        var accounts = BSONObject.obj;
        foreach (var file in Directory.GetFiles(dataFolder, AccountFile, new EnumerationOptions { RecurseSubdirectories = true, MaxRecursionDepth = 1 }))
        {
            var account = new BSONObject(SafeFile.Patiently(() => File.ReadAllText(file)));
            if (!isWhole(account)) continue;
            var (id, place) = (textOf(account, "uuid"), Path.GetRelativePath(dataFolder, Path.GetDirectoryName(file)));
            if (place == ".") place = FileIO.FirstAccount;
            // A folder with any other name is a copy that the player has made.
            else if (accounts.HasField(id) || (place != id && !place.StartsWith(id + "-", StringComparison.Ordinal))) continue;
            account.SetField("prefix", place);
            // It may be a guest's, so the player must confirm before it is removed from the list.
            account.SetField("isAuto", true);
            accounts.SetField(id, account);
        }
        if (accounts.list.Any(account => textOf(account, "prefix") != FileIO.FirstAccount)) Preferences.Set("localAccounts", accounts.ToString());
    }

    /// <summary>The name of the current account's folder in the device's list of accounts.</summary>
    private string folder => i.prefix is "" ? FileIO.FirstAccount : i.prefix;

    /// <summary>The folder of an account's files. A new account gets the desired folder if it is free, otherwise a new one.</summary>
    private string folderFor(string id, string wish)
    {
        var accounts = knownAccounts();
        // A different server could send this account's id in order to have the account's files overwritten.
        if (accounts[id] is { } known && i.liesElsewhere(known) && !i.isOwnServer) throw new InvalidDataException("This account is on a different server");
        string[] wished = [textOf(accounts[id], "prefix") ?? wish, id];
        return wished.Concat(Enumerable.Range(2, 99).Select(number => $"{id}-{number}")).First(isFree);

        bool isFree(string place) => !accounts.list.Any(other => textOf(other, "prefix") == place && textOf(other, "uuid") != id)
            && (ownerIn(place) is not { Length: > 0 } known || known == id);
    }

    /// <summary>The id of the account whose file is in the given folder; null if there is none.</summary>
    private string ownerIn(string place)
    {
        var file = Path.Combine(FileIO.accountFolder(i.dataFolder, place), AccountFile);
        return File.Exists(file) ? textOf(new BSONObject(SafeFile.Patiently(() => File.ReadAllText(file))), "uuid") : null;
    }

    private void enter(BSONObject account, string place = null)
    {
        var (accounts, id) = (knownAccounts(), textOf(account, "uuid"));
        place = textOf(accounts[id], "prefix") ?? place ?? folder;
        if (accounts.list.Any(other => textOf(other, "prefix") == place && textOf(other, "uuid") != id)) return;
        account.SetField("prefix", place);
        if (textOf(accounts[id], "server") is { } server) account.SetField("server", server);
        if (!accounts.HasField(id) && place == FileIO.FirstAccount) Log.Error("设置默认uuid " + id + " 存储 " + account.ToLogString());
        accounts.SetField(id, account);
        Preferences.Set("localAccounts", accounts.ToString());
        // Save to the disk at once: only this list says which folder a guest's account is in.
        Preferences.Save();
    }

    private BSONObject record(string id, string name, string plain) => Row.Of(("uuid", id), ("username", name), ("password", vault.protect(plain)));

    internal static BSONObject knownAccounts()
    {
        var accounts = new BSONObject(Preferences.GetText("localAccounts"));
        return accounts.IsObject ? accounts : BSONObject.obj;
    }

    private static string textOf<T>(TreeNode<T> tree, string name) where T : TreeNode<T>, new() => tree?.GetField(name)?.str;

    private void initVault()
    {
        vault ??= i.Stage.Platform.KeepsSecrets ? PasswordVault.ofThisMachine(i.dataFolder) : PasswordVault.ofFiles(i.dataFolder);
        System.Threading.Tasks.Task.Run(vault.open);
    }
}
