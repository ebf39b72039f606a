namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>Called when a file that the game requested has arrived.</summary>
    public virtual void getFileCallback(ResponseData reply)
    {
        var name = reply.naked["fileName"]?.str;
        if (!FileIO.isPlainName(name))
        {
            xDebug.LogError("文件名无效 " + name);
            return;
        }
        holdNonBlocking(reply);
        new Gear("method", () => storeFile(name, reply)).run();
    }

    private void storeFile(string name, ResponseData reply)
    {
        try
        {
            // The tables of cities and countries go where the game looks for them, even if the player has chosen a different account meanwhile.
            var table = fio.paths?.Find(path => Path.GetFileNameWithoutExtension(path) == name);
            FileIO.writeBinaryToFile(reply.aesSecretBytes, table ?? Path.Combine(persistentPath, name + ".bytes"));
            if (allowDebug) xDebug.Log("文件 " + name + " 已经收到 并写入 ");
        }
        catch (Exception exception)
        {
            ExceptionHandler(exception);
        }
        // Even if storing has failed, the file is no longer awaited. Once no file is awaited, the tables are compared with the server's again, and
        // those that differ are requested again.
        if (!name.Contains("mp3")) fio.md5CheckFailed.RemoveField(name);
        finishNonBlocking(reply);
    }
}
