namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>
    /// Deeds may mark and save what they have changed. When this is off, the automatic saves must be
    /// enough: the game's makers can try that out.
    /// </summary>
    public bool allowManualSync = true;

    /// <summary>
    /// Stores what has changed of the player database, in the background, and has it uploaded a moment later:
    /// whichever device the player takes next knows it. This happens by itself after each change, except for those
    /// that concern only "playerInfo". Callable from any thread.
    /// </summary>
    public virtual void syncLocalDB()
    {
        if (allowManualSync) saveAndUpload();
    }

    internal void saveAndUpload()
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
