using System.Collections.Concurrent;
using System.Text;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The world's five geography tables. They are packaged with the program, copied to the account's folder and compared with the
/// server's checksums. Tables that differ are downloaded. Each table is then read on a thread of its own.
/// </summary>
public partial class FileIO
{
    /// <summary>The server's key for deciphering the tables.</summary>
    public static string key;

    /// <summary>The server's key for masking the numbers in the tables' trees.</summary>
    public static long svrkey;

    /// <summary>
    /// What is known about each table. The keys are the table's name followed by "NeedUpdate", "Loaded", "Bytes", "XSON"
    /// or "MD5". A table's tree ("XSON") is set before its "Loaded" becomes true.
    /// </summary>
    public static ConcurrentDictionary<string, object> hashTable;

    public List<string> files;
    public List<string> paths;

    /// <summary>The tables whose checksum matches the server's.</summary>
    public BSONObject md5CheckPassed;

    /// <summary>The tables that are being downloaded from the server.</summary>
    public BSONObject md5CheckFailed;

    public int maxRetry = 3;
    public int curRetry;

    /// <summary>The game state; must be set before <see cref="init"/>.</summary>
    public DataEngine i;

    public SceneObject root;

    /// <summary>Whether the start-up has stopped because the game's files are broken.</summary>
    public static volatile bool exitCtl;

    public virtual void init() => i.guard(() =>
    {
        exitCtl = false;
        root = i.Object;
        files = ["citiesHash", "countriesArray", "countriesHash", "countryCityMap", "countryCapitalMap"];
        paths = files.ConvertAll(name => Path.Combine(persistentPath, name + ".bytes"));
        var table = new ConcurrentDictionary<string, object>();
        foreach (var name in files)
        {
            table[name + "NeedUpdate"] = false;
            table[name + "Loaded"] = false;
            table[name + "Bytes"] = null;
            table[name + "XSON"] = null;
            table[name + "MD5"] = "";
        }

        hashTable = table;
        xDebug.Log("!!! hashTable is now Synchronized ");
        md5CheckPassed = BSONObject.obj;
        md5CheckFailed = BSONObject.obj;
    });

    /// <summary>
    /// Tables that are missing in the account's folder are copied there from the program, or marked for download if the program
    /// doesn't contain them. If the program is killed while it copies, the incomplete table has a wrong checksum and is downloaded.
    /// </summary>
    public virtual void ResourcesToPersistentPath()
    {
        try
        {
            for (var at = 0; at < files.Count; at++)
            {
                var present = File.Exists(paths[at]);
                var packaged = present ? null : readBinaryFromSources(files[at]);
                hashTable[files[at] + "NeedUpdate"] = !present && packaged == null;
                if (packaged == null) continue;
                File.WriteAllBytes(paths[at], packaged);
                xDebug.Log("文件已经从Resources 复制到 " + paths[at]);
            }
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
            i.giveUp(exception);
        }
    }

    public virtual void checkFileNeedUpdate()
    {
        foreach (var name in files)
        {
            if (hashTable[name + "NeedUpdate"] is not true) continue;
            xDebug.Log(name + " 无法从Resources 复制，需要服务器拉取 ###");
            Download(name);
        }

        xDebug.Log("checkFileNeedUpdate 检查完毕 ");
    }

    public virtual bool fileExistCheck() => paths.TrueForAll(File.Exists);

    /// <summary>
    /// Compares each table with the server's checksum and requests those that differ. A third call declares the game's files broken.
    /// </summary>
    public virtual void fileMD5Check()
    {
        curRetry++;
        xDebug.Log("第" + curRetry + "次 md5 check ");
        if (curRetry >= maxRetry)
        {
            exitCtl = true;
            xDebug.Log("md5 check 到达最大重试次数 ！——+）*）（*");
            return;
        }

        for (var at = 0; at < files.Count; at++) CheckTable(files[at], paths[at]);
    }

    /// <summary>
    /// Returns whether all tables match the server's. If they don't, this starts another comparison once all requested tables have arrived.
    /// </summary>
    public virtual bool fileMD5PassCheck()
    {
        if (md5CheckPassed.Count >= files.Count)
        {
            xDebug.Log("所有文件md5 检查通过 ");
            return true;
        }

        if (md5CheckFailed.Count == 0)
        {
            i.fileMD5Checked = false;
            xDebug.Log("重试md5检查 ");
        }

        return false;
    }

    /// <summary>The text of a table that has passed the comparison; empty if it can't be read.</summary>
    public virtual string loadFile(string name)
    {
        if (!hashTable.TryGetValue(name + "Bytes", out var bytes))
        {
            exitCtl = true;
            xDebug.LogError("本地文件不完整 " + name);
            return "";
        }

        try
        {
            var text = Encoding.UTF8.GetString(decompress(decryptByAESx5((byte[])bytes)));
            hashTable.TryRemove(name + "Bytes", out _);
            return text;
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
            return "";
        }
    }

    public virtual void loadFileThread(object name)
    {
        XSONObject tree = null;
        try
        {
            tree = new XSONObject(loadFile((string)name), svrkey);
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
        }

        hashTable[name + "XSON"] = tree ?? new XSONObject();
        xDebug.Log(name + " loaded from loadFileThread ++++++++ ");
        hashTable[name + "Loaded"] = true;
    }

    public virtual void loadFileXSON(string name) =>
        new Thread(loadFileThread) { Priority = ThreadPriority.Highest, IsBackground = true, Name = name }.Start(name);

    public virtual bool checkFileLoading() => files.TrueForAll(name => hashTable[name + "Loaded"] is true);

    /// <summary>Whether the checksum equals the server's. It must be in lower case, like the server's.</summary>
    public virtual bool checkFileMD5(string name, string localMD5)
    {
        var serverMD5 = (string)hashTable[name + "MD5"];
        var equal = serverMD5 == localMD5;
        xDebug.Log(equal ? name + " MD5 匹配 " + serverMD5 : name + " MD5 不匹配 serverMD5 " + serverMD5 + " localMD5 " + localMD5);
        return equal;
    }

    public static byte[] decryptByAESx5(byte[] bytes) => Cipher.Decrypt(bytes, Encoding.Latin1.GetBytes(key));

    public static byte[] decompress(byte[] bytes) => Gzip.Unpack(bytes, Frame.LargestSize);

    private void CheckTable(string name, string path)
    {
        if (!File.Exists(path))
        {
            xDebug.Log("file doesn't exist " + path + " 发送更新文件请求");
        }
        else if (md5CheckPassed.HasField(name))
        {
            xDebug.Log(name + " md5 检查通过 跳过");
            return;
        }
        else
        {
            var bytes = readBinaryFromFile(path);
            if (checkFileMD5(name, getMD5(bytes)))
            {
                md5CheckPassed.SetField(name, 1);
                hashTable[name + "Bytes"] = bytes;
                xDebug.Log("md5 验证通过 " + path + " 已设置 bytes");
                return;
            }

            xDebug.Log("file md5 doesn't match " + path + " 发送更新文件请求");
        }

        md5CheckFailed.SetField(name, 1);
        Download(name);
    }

    private void Download(string name) => i.r.getFile(Row.Of(("fileName", name)));
}
