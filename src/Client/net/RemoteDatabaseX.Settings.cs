namespace Quorvel.Client;

/// <summary>What the server tells every client: whether it is open, what it announces, and when the next day begins.</summary>
public partial class RemoteDatabaseX
{
    /// <summary>The last "globalSettings" received.</summary>
    public volatile BSONObject globalSettings;

    /// <summary>Whether the link may run. False stops the game, which then shows <see cref="maintenanceMsg"/>.</summary>
    public volatile bool globalStatus = true;

    public volatile string maintenanceMsg = "";

    /// <summary>Whether the server refuses this version of the program.</summary>
    public volatile bool needUpgrade;

    /// <summary>Where the newer version is offered.</summary>
    public volatile string lastestURL = "";

    public volatile int announcementVersion;
    public long announcementValid;
    public volatile string announcementMsg = "";

    /// <summary>The announcement in all its languages.</summary>
    private volatile BSONObject announced;

    /// <summary>The hours and minutes until the next day begins on the server.</summary>
    public volatile int refreshHourLeft;
    public volatile int refreshMinuteLeft;

    /// <summary>Applies the reply's "globalSettings", if it has any.</summary>
    public virtual void updateGlobalSettings(BSONObject result)
    {
        if (!result.HasField("globalSettings")) return;
        try
        {
            var settings = globalSettings = result["globalSettings"];
            if (settings["announcement"] is { } announcement) Announce(announcement);
            if (i.ignoreMaintain) return;
            if (!settings["globalStatus"].b)
                maintenanceMsg = i.lng.getText("MaintenanceGlobalStatus").Replace("[1]", settings["maintainHours"]?.str ?? "3");
            globalStatus = settings["globalStatus"].b;
            if (!settings.HasField("refreshHourLeft")) return;
            refreshHourLeft = (int)settings["refreshHourLeft"].n;
            refreshMinuteLeft = (int)settings["refreshMinuteLeft"].n;
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
        }
    }

    private void Announce(BSONObject announcement)
    {
        xDebug.LogR("服务器公告信息 " + announcement.ToLogString());
        announcementVersion = (int)announcement["announcementVersion"].n;
        announcementValid = announcement["announcementValid"].n;
        announced = announcement;
        translateAnnouncement();
    }

    /// <summary>
    /// Chooses the announcement's text in the player's language. Call this again before showing the text, because the announcement
    /// comes with the first reply, before that language is known.
    /// </summary>
    public void translateAnnouncement()
    {
        if (announced is not { } all || all["announcementVersion"].n != announcementVersion) return;
        var language = string.IsNullOrEmpty(i.preferLng) ? i.clientLng : i.preferLng;
        announcementMsg = (all["announcementMsg" + language] ?? all["announcementMsgEN"]).str;
    }

    /// <summary>Stops the link after the server has refused a request. The maintenance screen shows a text that fits the reason.</summary>
    public virtual void errorControl(BSONObject naked)
    {
        if (i.allowDebug) xDebug.LogRError("naked " + naked.ToLogString());
        Stop(naked["failReason"]?.str == "internalError" ? "InvalidData" : "UnknownErrorRestart");
    }
}
