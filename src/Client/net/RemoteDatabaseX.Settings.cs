namespace Quorvel.Client;

/// <summary>What the server tells every client: whether it is open, its announcement, and when the day begins anew.</summary>
public partial class RemoteDatabaseX
{
    /// <summary>The last "globalSettings" received.</summary>
    public volatile BSONObject globalSettings;

    /// <summary>The link may run. False stops the game, which then shows <see cref="maintenanceMsg"/>.</summary>
    public volatile bool globalStatus;

    public volatile string maintenanceMsg = "";

    /// <summary>The server refuses this version of the program.</summary>
    public volatile bool needUpgrade;

    /// <summary>Where the newer version is offered.</summary>
    public volatile string lastestURL = "";

    public volatile int announcementVersion;
    public long announcementValid;
    public volatile string announcementMsg = "";

    public volatile int refreshHourLeft;
    public volatile int refreshMinuteLeft;

    /// <summary>The server allows IPv6.</summary>
    public volatile bool serverAllowIPV6;

    /// <summary>Takes over the global settings that any reply may carry.</summary>
    public virtual void updateGlobalSettings(BSONObject result)
    {
    }
}
