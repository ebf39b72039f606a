using System.Text;
using Quorvel.Engine;

namespace Quorvel.Client;

public partial class Database
{
    internal const string AccountFile = "auth.db";

    /// <summary>Protects the passwords of this device's accounts.</summary>
    public PasswordVault vault;

    /// <summary>The account file's full path, once it was written.</summary>
    public string path;

    /// <summary>The account file's content as last read.</summary>
    public XSONObject auth;

    /// <summary>First stage of the start: learns from the account file who plays, and asks the server for the account's keys.</summary>
    public virtual void initFromEncryptedFile()
    {
        readAuthFromFile();
        if (uuid == "") return;
        var par = BSONObject.obj;
        par.Set(("uuid", uuid), ("password", password));
        i.r.getKeys(par);
    }

    /// <summary>
    /// A damaged file is made up for by the device's list of accounts: a guest's password stands nowhere else. When that doesn't help,
    /// the identity stays empty, and the player logs in.
    /// </summary>
    public virtual void readAuthFromFile()
    {
        auth = new XSONObject(FileIO.readFromFile(AccountFile));
        (uuid, username, password) = ("", "", "");
        if (!takeAccount(auth) && !takeAccount(listedAccount()))
        {
            Log.Error("The account file can't be read back: " + textOf(auth, "uuid"));
            return;
        }
        setDefaultAccount(uuid, username, password);
    }

    /// <summary>The list's record of the account in this folder, unless the file names another one.</summary>
    private BSONObject listedAccount()
    {
        var folder = i.prefix is "" ? FileIO.FirstAccount : i.prefix;
        return knownAccounts().list.FirstOrDefault(account => textOf(account, "prefix") == folder && (textOf(auth, "uuid") ?? textOf(account, "uuid")) == textOf(account, "uuid"));
    }

    private bool takeAccount<T>(TreeNode<T> record) where T : TreeNode<T>, new()
    {
        if (record is null || textOf(record, "uuid") is not { Length: > 0 } id || textOf(record, "username") is not { } name || textOf(record, "password") is not { } secret
            || vault.reveal(secret) is not { } plain) return false;
        (uuid, username, password) = (id, name, plain);
        return true;
    }

    public virtual void writeAuthToFile()
    {
        var player = db["playerInfo"];
        var id = player["uuid"].str;
        keepReplacedAccount(id);
        str = record(id, player["username"].str, player["password"].str).ToString();
        path = Path.Combine(i.persistentPath, AccountFile);
        SafeFile.Write(path, Encoding.UTF8.GetBytes(str + "\n"));
    }

    /// <summary>Puts the account on the device's list, or brings its record there up to date.</summary>
    public void setDefaultAccount(string authUUID, string name, string password)
    {
        var accounts = knownAccounts();
        if (accounts[authUUID] is { } known)
        {
            if (textOf(known, "username") == name && vault.reveal(textOf(known, "password") ?? "") == password) return;
            known.Set(("username", name), ("password", vault.protect(password)));
        }
        else if (accounts.list.All(account => textOf(account, "prefix") != FileIO.FirstAccount))
        {
            var added = record(authUUID, name, password);
            added.SetField("prefix", FileIO.FirstAccount);
            accounts.SetField(authUUID, added);
            Log.Error("设置默认uuid " + authUUID);
        }
        else return;
        Preferences.Set("localAccounts", accounts.ToString());
    }

    /// <summary>Stores a further account, in a folder of its own. False when the device knows it already.</summary>
    public virtual bool addAccount(string id, string name, string password)
    {
        var accounts = knownAccounts();
        if (accounts.HasField(id)) return false;
        var added = record(id, name, password);
        SafeFile.Write(Path.Combine(FileIO.accountFolder(i.dataFolder, id), AccountFile), Encoding.UTF8.GetBytes(added + "\n"));
        added.SetField("prefix", id);
        accounts.SetField(id, added);
        Preferences.Set("localAccounts", accounts.ToString());
        return true;
    }

    /// <summary>
    /// An account whose password couldn't be read back may be a guest's only way into their city. When another account
    /// takes its place in the data folder, it gets a folder of its own and stays on the list.
    /// </summary>
    private void keepReplacedAccount(string newUUID)
    {
        var text = FileIO.readFromFile(AccountFile);
        var old = new BSONObject(text);
        if (textOf(old, "uuid") is not { Length: > 0 } id || id == newUUID || i.persistentPath != i.dataFolder) return;
        try
        {
            var file = Path.Combine(FileIO.accountFolder(i.dataFolder, id), AccountFile);
            if (!File.Exists(file)) SafeFile.Write(file, Encoding.UTF8.GetBytes(text));
            old.SetField("prefix", id);
            var accounts = knownAccounts();
            accounts.SetField(id, old);
            Preferences.Set("localAccounts", accounts.ToString());
            // On the disk before the account's file is replaced: nothing else leads to a guest.
            Preferences.Save();
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
        }
    }

    private BSONObject record(string id, string name, string plain)
    {
        var made = BSONObject.obj;
        made.Set(("uuid", id), ("username", name), ("password", vault.protect(plain)));
        return made;
    }

    internal static BSONObject knownAccounts()
    {
        var accounts = new BSONObject(Preferences.GetText("localAccounts"));
        return accounts.IsObject ? accounts : BSONObject.obj;
    }

    private static string textOf<T>(TreeNode<T> tree, string name) where T : TreeNode<T>, new() => tree.GetField(name)?.str;

    private void initVault()
    {
        vault ??= PasswordVault.ofThisMachine(Path.TrimEndingDirectorySeparator(i.dataFolder) + ".key");
        Task.Run(vault.open);
    }
}
