/*
 * Fills playerData, the record that the heartbeat uploads. initPlayerData starts a new record with
 * the upload flags off, and setPlayerInfo then writes the general values, replacing those of an
 * earlier call. When a part is requested, addRefreshKey turns its flag on, and syncRefreshKey
 * later adds the content. These steps hold the database's gate, so they can't interleave.
 */
namespace Quorvel.Client;

/// <summary>
/// The player's record, which every heartbeat sends. It holds his general values, and says which parts of his database are uploaded with them.
/// </summary>
public partial class Sync
{
    public virtual void initPlayerData()
    {
        lock (Database.gate)
        {
            playerData = XSONObject.obj;
            foreach (var part in DatabasePart.Uploaded) playerData.SetField(part.Upload.Flag, false);
            setPlayerInfo();
        }
    }

    /// <summary>Brings the player's general values in the record up to date.</summary>
    public virtual void setPlayerInfo()
    {
        // initPlayerData already holds this gate when it calls here, so the gate must allow the
        // same thread to enter twice.
        lock (Database.gate)
        {
            playerData.Set(("platform", "Android"), ("activeGoogleInternalID", i.activeGoogleInternalID));
            put(player, "prestige", "support", "maxPopulation", "currentPopulation", "timeSand", "civilizationRes", "money", "material");
            // An earlier call may have left a prize in the record, so it is removed when none is
            // waiting.
            if (i.getWaitingNationPrize() is { } prize) playerData.SetField("nationPrize", prize.deepClone());
            else playerData.RemoveField("nationPrize");
            put(player, "activeNationToken", "lastServerTime", "councilTributeUntil", "gem", "dailyNoticeUntil", "notice", "tutorialFinished",
                "matchBattleCount", "campaignBattleCount", "broBattleCount", "wwBattleCount");
            playerData.SetField("clientVersion", i.clientVersion);
            putIfThere("preferLng");
            putTextVersions();
            putIfThere("translationHelped", "nextShareNotice", "honorNextReward");
            // The first field decides for all three, and likewise in the next line.
            if (player.HasField("nextFreeChatReset")) put(player, "nextFreeChatReset", "chatWorldSend", "chatNationSend");
            if (player.HasField("storeReviewed")) put(player, "storeReviewed", "storeReviewDeclined", "storeReviewNextNotice");
            putIfThere("announcementVersion", "vip", "advancedBuff", "pvpData", "dailyResourceControl", "winRate", "rateBattles");
            playerData.SetField("worldWarVersion", db["gameSettings"]["worldWarSettings"]?["worldWarVersion"].GetNumber() ?? new Value(0));
            putIfThere("broCoin");
            playerData.Set(("militaryPower", i.calcMilitaryPower()), ("clientMilitaryPower", true));

            var battles = db["battles"];
            if (!battles.HasField("aiNextAvaiable"))
            {
                // Written into the database itself, not only the record, so that the copy of both
                // fields below finds them.
                battles.Set(("aiNextAvaiable", 0), ("aiBattleCount", 0));
            }
            put(battles, "matchBattling", "matchBattlingTime", "matchBattlingUntil", "battleCount");
            playerData.SetField("localUBID", i.getUBID());
            put(battles, "aiNextAvaiable", "aiBattleCount");

            var store = db["scrolls"];
            // The names change on the way, as from "upgrading" to "scrollUpgrading", so put, which
            // keeps names, doesn't fit.
            playerData.Set(
                ("scrollUpgrading", store["upgrading"].b), ("scrollHarvestTime", store["harvestTime"].GetNumber()),
                ("scrollHarvestScrollType", store["harvestScrollType"].str), ("scrollHarvestScrollID", store["harvestScrollID"].str),
                ("scrollHarvestScrollLv", store["harvestScrollLv"].GetNumber()), ("scrollFallbackScrollLv", store["fallbackScrollLv"].GetNumber()));
            if (player["helpDisable"] is { Count: > 0 }) put(player, "helpDisable");
        }
    }

    /// <summary>Adds the versions of the texts that the player may see, so that the server can send newer texts.</summary>
    private void putTextVersions()
    {
        if (player["lngVersions"] is not { } versions) return;
        // With clientLng "DE", a preferLng of "CN" gives DE and CN, while "FR" gives DE, FR and
        // EN. A repeated language only sets the same field again.
        string[] seen = i.preferLng is "EN" or "CN" or "TW" ? [i.clientLng, i.preferLng] : [i.clientLng, i.preferLng, "EN"];
        foreach (var lng in seen)
            if (lng != "" && versions[lng + "Version"] is { } version) playerData.SetField(lng + "Version", version.GetNumber());
    }
}
