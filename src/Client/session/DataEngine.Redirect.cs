using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The server may send this build's players to another program.</summary>
public partial class DataEngine
{
    public volatile bool vantorRedirect;

    /// <summary>The other program in the store.</summary>
    public volatile string vantorRedirectID = "";

    /// <summary>After a redirect, nothing is sent or stored anymore, so this first saves what the player has done.</summary>
    public virtual void redirectCheck(XSONObject newGameSettings)
    {
        var target = newGameSettings.Text("googlePlayRevControl", activeGoogleInternalID, "redirect").Replace('#', '.');
        if (target == "") return;
        vantorRedirectID = target;
        if (sync is not null) syncLocalDB();
        enableHeartbeat = enableAUpdate = enableRTSUpdate = enableRUpdate = allowLocalSync = false;
        vantorRedirect = true;
    }

    /// <summary>The page of that program in the store; empty without an id.</summary>
    public string getStorePage(string id) => id == "" ? "" : storePage + Uri.EscapeDataString(id);
}
