namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>Deeds may mark and save what they have changed. Without that, what comes by itself must be enough: a trial of the game's makers.</summary>
    public bool allowManualSync = true;

    /// <summary>
    /// Stores what has changed of the player database, in the background, and has it uploaded a moment later: whichever device the player
    /// takes next knows it. It comes by itself after each change but those of "playerInfo" alone. Callable from any thread.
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
