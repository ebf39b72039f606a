using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The start-up, from finding the server to opening the city. <see cref="init"/> is called again and again until the start-up has ended. Each call
/// does what has become possible, and flags show what is done.
/// </summary>
public partial class DataEngine
{
    private static readonly string[] tables = ["citiesHash", "countryCityMap", "countryCapitalMap", "countriesHash", "countriesArray"];

    /// <summary>Seconds between two attempts to read a stored password whose key is missing.</summary>
    private const double KeyringPause = 3;

    private Routine databaseCheck;

    public virtual void init()
    {
        if (!remoteInited)
        {
            if (!findGateway()) return;
            r = new RemoteDatabaseX { i = this };
            r.init();
            enableRUpdate = remoteInited = true;
            timeTrace("网络初始化完成");
        }
        if (!r.sessionStarted || !meetServer()) return;
        if (!fileUpdateChecked)
        {
            timeTrace("sessionStarted 开始检查本地文件");
            fio.ResourcesToPersistentPath();
            fio.checkFileNeedUpdate();
            fileUpdateChecked = true;
            timeTrace("检查本地文件，复制到PersistentPath完成");
        }
        if (!fileExistChecked)
        {
            fileExistChecked = fio.fileExistCheck();
            return;
        }
        if (FileIO.exitCtl)
        {
            xDebug.LogError(" md5 到达最大重试次数，游戏退出");
            return;
        }
        if (!fileMD5Checked)
        {
            if (allowDebug) xDebug.Log(" 文件md5 检验 ing ---");
            // FileIO.fileMD5PassCheck clears this flag when the tables have to be compared again.
            fileMD5Checked = true;
            fio.fileMD5Check();
        }
        if (!fileMD5AllPassed)
        {
            fileMD5AllPassed = fio.fileMD5PassCheck();
            return;
        }
        if (!fileLoadRequested)
        {
            foreach (var name in tables) fio.loadFileXSON(name);
            fileLoadRequested = true;
            if (allowDebug) xDebug.Log(" 已发出载入文件请求 ，等待线程处理");
        }
        if (databaseCheck is null or { Finished: true }) databaseCheck = Run(checkDBStatus());
    }

    /// <summary>Looks for the stored account and loads its database, as far as that is possible now.</summary>
    public virtual IEnumerator checkDBStatus()
    {
        if (!dbExistChecked)
        {
            // If the account file is missing, the device's list of accounts still has everything that is needed.
            dbAuthExist = !accountsListed && (d.owner is { } account ? liesHere(account) : isOwnServer && File.Exists(Path.Combine(persistentPath, Database.AccountFile)));
            dbExistChecked = true;
        }
        if (!dbAuthExist)
        {
            tellWhereAccountsLie();
            openAccountScreens();
            yield break;
        }
        if (!dbFirstPartLoaded)
        {
            timeTrace("本地数据库 第一阶段 开始载入");
            d.initFromEncryptedFile();
            dbFirstPartLoaded = true;
            if (allowDebug) xDebug.Log(" dbFirstPartLoaded ");
            timeTrace("本地数据库 第一阶段 载入完成");
            if (d.uuid == "")
            {
                openAccountScreens();
                if (d.lockedAccount is not null) yield return awaitPassword();
                yield break;
            }
        }
        if (r.aeskey == "") yield break;
        if (!dbSecondPartLoadRequested)
        {
            d.settle(d.uuid);
            loadDB();
            dbSecondPartLoadRequested = true;
        }
        if (dbSecondPartLoaded && !initAsyncFinished) yield return enterGame();
    }

    /// <summary>
    /// Waits until the stored password can be read, for example because the player has unlocked the keyring or restored the
    /// key file. Then the game continues by itself, unless the player has started something else.
    /// </summary>
    private IEnumerator awaitPassword()
    {
        while (d.uuid == "")
        {
            yield return Wait.Seconds(KeyringPause);
            var look = new Gear("method", d.vault.reopen);
            look.run();
            while (!look.gearUp) yield return null;
            if (!startInitUI.ActiveInScene || u.waiting || !d.canReadPassword) continue;
            u.startUI.Get<CtlStartUI>().hideChoices();
            openStoredAccount();
            yield break;
        }
    }

    public virtual void loadDB()
    {
        if (allowDebug) xDebug.Log("等待 db file 第二阶段载入");
        new Thread(loadDBThread) { IsBackground = true, Name = "Player database" }.Start();
    }

    public virtual void loadDBThread()
    {
        try
        {
            d.continueInitFromEncryptedFile();
        }
        catch (Exception failure) when (SafeFile.IsLocked(failure))
        {
            ExceptionHandler(failure);
            initAsyncFinished = true;
            Stage.Post(() => giveUp(failure));
            return;
        }
        if (allowDebugDB) d.initFromDBFile();
        timeTrace("本地数据库 第二阶段 载入完成");
        dbSecondPartLoaded = true;
    }

    /// <summary>Lets the player register, log in, or play as a guest.</summary>
    public virtual void openAccountScreens()
    {
        initAsyncFinished = true;
        // These flags are cleared so that the next log-in sends a first heartbeat again.
        continueInit = syncInited = syncFirstInit = false;
        u.manualLoad();
        battleInit();
    }

    /// <summary>Finds the gateway's address. Returns false while the server inside the program isn't ready yet, or if it can't start.</summary>
    private bool findGateway()
    {
        if (gatewayPort != 0) return true;
        if (Stage.Platform.Option("serverFault") is { } fault) giveUp(fault);
        if (Stage.Platform.Option("server") is not { } server || !ServerAddress.TryParse(server, out var gateway)) return false;
        (gatewayAddr, gatewayAddrIPV4, gatewayPort) = (gateway.Host, gateway.Host, gateway.Port);
        return true;
    }

    /// <summary>Called when the game can't start, for example because it can't write its files.</summary>
    internal void giveUp(Exception failure) => giveUp(failure is IOException or UnauthorizedAccessException ? "FolderClosed" : "UnknownErrorRestart");

    /// <summary>Ends the start-up, and tells the player why and what to do.</summary>
    private void giveUp(string textKey)
    {
        initAsyncFinished = true;
        r = new RemoteDatabaseX { i = this };
        exitProcess(tellOfFolder(textKey));
    }

    /// <summary>A text that names the folder of the game's files.</summary>
    internal string tellOfFolder(string textKey) => lng.getText(textKey).Replace("[1]", Stage.Platform.DataFolder.Replace('\\', '/'));
}
