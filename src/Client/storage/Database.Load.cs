using Quorvel.Engine;

namespace Quorvel.Client;

public partial class Database
{
    /// <summary>
    /// Loads all parts from the enciphered files. Returns false and keeps the present tree if one of them is missing or damaged. Throws an exception if a file
    /// is only locked: the server's copy, which would replace it, may be older.
    /// </summary>
    public virtual bool initDBFromSecFiles() => load(
        part => files.Read((string)hashTable[part + "Filename"]) is { Length: > 0 } text ? i.r.decryptByAESx3(text) : "",
        "$$$$$$$$$$$$$$ 本地数据库损坏，提示玩家重启或重新安装游戏。");

    /// <summary>Loads all parts from the readable copies. Returns false and keeps the present tree if one of them is missing or damaged.</summary>
    public virtual bool initDBFromSourceFiles() => load(
        part => part == "playerInfo" ? readReadablePlayer() : FileIO.readFromFile((string)hashTable[part + "Sourcename"]),
        "$$$$$$$$$$$$$$ 本地数据库损坏，尝试重新安装");

    /// <summary>The second stage of the start, after the account's keys have arrived.</summary>
    public virtual void continueInitFromEncryptedFile()
    {
        if (initDBFromSecFiles() && !isOlderThanAccount)
        {
            takeIdentity();
            xDebug.Log("Local database loaded from dx.db / uuid & password loaded /timer =0");
        }
        else
        {
            if (username != "") Log.Error("正在尝试登录获得数据");
            recover();
        }
    }

    public virtual void initFromDBFile()
    {
        if (initDBFromSourceFiles())
        {
            takeIdentity();
            xDebug.Log("Local database loaded from d.db / uuid & password loaded /timer =0");
        }
        else recover();
    }

    public virtual void initFromFile()
    {
        initDBFromSourceFiles();
        timer = 0;
        if (db != null) takeIdentity();
        xDebug.Log("Local database loaded from d.db");
    }

    private bool load(Func<string, string> read, string damage)
    {
        try
        {
            var loaded = XSONObject.obj;
            loaded.path = "$";
            foreach (var part in DatabasePart.All)
            {
                var tree = new XSONObject(read(part.Name));
                if (tree.IsNull)
                {
                    Log.Error(damage);
                    return false;
                }
                loaded.SetField(part.Name, tree);
            }
            restoreSecrets(loaded["playerInfo"]);
            XSONObject.initWriteSignals();
            db = loaded;
            return true;
        }
        catch (Exception exception) when (!SafeFile.IsLocked(exception))
        {
            xDebug.LogError(damage.TrimEnd('。') + "。");
            i.ExceptionHandler(exception);
            return false;
        }
    }

    private string readReadablePlayer()
    {
        var player = new BSONObject(FileIO.readFromFile((string)hashTable["playerInfoSourcename"]));
        if (textOf(player, "password") is { } text)
            if (vault.reveal(text) is { } plain) player.SetField("password", plain);
            else player.RemoveField("password");
        return player.ToString();
    }

    /// <summary>Adds the secrets that the readable copies leave out. They are taken from the present tree, which the loaded one is about to replace.</summary>
    private void restoreSecrets(XSONObject player)
    {
        foreach (var name in Secrets)
            if (!player.HasField(name) && db?["playerInfo"]?[name] is { } secret) player.SetField(name, secret);
    }

    /// <summary>
    /// Whether the account file has a newer password than the stored database. This happens
    /// when the program ends while a guest's account is getting a name.
    /// </summary>
    private bool isOlderThanAccount => uuid != "" && textOf(playerInfo, "uuid") == uuid && textOf(playerInfo, "password") is { } stored && stored != password;

    private void takeIdentity()
    {
        var player = db["playerInfo"];
        timer = 0;
        if (player["serverTime"] is { } time) serverTime = time.GetNumber();
        player.GetField(ref username, "username");
        player.GetField(ref uuid, "uuid");
        player.GetField(ref password, "password");
    }

    /// <summary>
    /// Called when the stored database is damaged or outdated. If the account is known, the game logs in again and gets everything from the server.
    /// </summary>
    private void recover()
    {
        i.initAsyncFinished = true;
        if (username == "")
        {
            Log.Error("username 为空，无法恢复数据");
            i.localDBBroken = true;
        }
        else i.needReLogin = true;
    }
}
