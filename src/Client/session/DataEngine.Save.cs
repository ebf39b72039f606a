namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>
    /// Stores what has changed of the player database, in the background, and has it uploaded a moment later: whichever device the player
    /// takes next knows it. Callable from any thread.
    /// </summary>
    public virtual void syncLocalDB()
    {
        sync?.noteSave();
        syncLocalDBThread();
    }

    public virtual void syncLocalDBThread()
    {
        if (!allowLocalSync) return;
        if (allowDebug) xDebug.Log("syncLocalDBThread 调用");
        d.writeToEncryptedFile();
        if (allowDebugDB) d.writeToFile();
    }
}
