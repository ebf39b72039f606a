namespace Quorvel.Client;

public partial class UIEngine
{
    /// <summary>
    /// Whether the player is reading news, looking at what he has won, or emptying a special chest against the clock. Other news
    /// waits until he has finished.
    /// </summary>
    public bool tellsNews =>
        announcementUI is { Active: true } || ENUpgradeNotice is { Active: true } || vipLvUpUI is { Active: true } || warEndUI is { Active: true }
        || rewardUI is { Active: true } || specialChestClaimUI is { Active: true } || oneRewardUI is { ActiveInScene: true } || tenRewardsUI is { ActiveInScene: true };

    /// <summary>Shows the server's announcement, once to each player for whom it is meant. An announcement that has expired isn't marked as seen.</summary>
    public virtual void checkAnnouncement()
    {
        if (tellsNews) return;
        var player = i.d.db["playerInfo"];
        if (player["tutorialFinished"]?.b != true || player["notice"]?["n24Finished"]?.b != true) return;
        if (!player.HasField("announcementVersion"))
        {
            player.SetField("announcementVersion", 0);
            return;
        }
        if (player.Int("announcementVersion") == i.r.announcementVersion || i.r.announcementValid < i.d.serverTime) return;

        xDebug.Log("发现新公告版本" + i.r.announcementVersion);
        var announcement = i.r.globalSettings?["announcement"];
        var language = Holds("clientLngs", i.preferLng, "语言支持");
        var version = Holds("clientVersions", i.clientVersion, "版本");
        var platform = Holds("system", "Android", "平台");
        xDebug.LogError("版本检查情况 客户端版本 " + version + " lng " + language + " system " + platform);
        if (version && language && platform && i.r.announcementMsg != "") announcementUI?.Active = true;
        player.SetField("announcementVersion", i.r.announcementVersion);
        // The new version number is uploaded at once, so that another device doesn't show the announcement again.
        i.sync?.hurry();

        // An announcement that lacks the given list is meant for everybody.
        bool Holds(string list, string wanted, string what)
        {
            if (announcement?[list] is not { } entries) return true;
            for (var at = 0; at < entries.Count; at++)
            {
                xDebug.LogError($" 公告 {what} " + entries[at].str);
                if (entries[at].str == wanted) return true;
            }
            return false;
        }
    }
}
