using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The server can send this build's players to another program.</summary>
public partial class DataEngine
{
    public volatile bool vantorRedirect;

    /// <summary>The other program's id in the app store.</summary>
    public volatile string vantorRedirectID = "";

    /// <summary>
    /// Checks whether the server sends the players to another program. If so, saves what the player has done, and then stops all saving
    /// and sending.
    /// </summary>
    public virtual void redirectCheck(XSONObject newGameSettings)
    {
        var target = newGameSettings.Text("googlePlayRevControl", activeGoogleInternalID, "redirect").Replace('#', '.');
        if (target == "") return;
        vantorRedirectID = target;
        if (sync is not null) syncLocalDB();
        enableHeartbeat = enableAUpdate = enableRTSUpdate = enableRUpdate = allowLocalSync = false;
        vantorRedirect = true;
    }

    /// <summary>The address of a program's page in the app store; empty without an id.</summary>
    public string getStorePage(string id) => id == "" ? "" : storePage + Uri.EscapeDataString(id);
}
