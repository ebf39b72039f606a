using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The game state and its operations.</summary>
public partial class DataEngine : Behaviour
{
    /// <summary>The player database of the current account.</summary>
    public Database d;

    /// <summary>The link to the game server.</summary>
    public RemoteDatabaseX r;

    /// <summary>The link to the real-time server.</summary>
    public RTSX rtsX;

    public FileIO fio;

    /// <summary>The texts in the player's language.</summary>
    public LngManager lng;

    public UIEngine u;

    /// <summary>The program's own data folder. It holds the first account's files, and a folder for each further account.</summary>
    public string dataFolder;

    /// <summary>The folder of the current account's files.</summary>
    public string persistentPath;

    /// <summary>The name of the current account's folder inside <see cref="dataFolder"/>; empty for the first account.</summary>
    public string prefix = "";

    /// <summary>
    /// Every payment, reward and loss has a key, so that it can't take effect twice. These are the keys of those that took effect since the last
    /// save, each with the server time. The next save moves them to "syncKeys" in "playerInfo".
    /// </summary>
    public BSONObject ramSynckeys = BSONObject.obj;
}
