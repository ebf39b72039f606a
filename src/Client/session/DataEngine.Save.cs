namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>
    /// Whether code that changes the player database can also save the changes and mark them for the upload.
    /// Tests turn this off to check that the automatic saves are enough.
    /// </summary>
    public bool allowManualSync = true;

    /// <summary>
    /// Stores the changes to the player database in the background, and has them uploaded a moment later,
    /// so that the player can continue on any device. This happens automatically after each change, unless only
    /// resources or clocks have changed. Callable from any thread.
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
