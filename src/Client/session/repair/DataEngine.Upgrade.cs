using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Updates a database that an older version of the game has stored.</summary>
public partial class DataEngine
{
    /// <summary>
    /// Adds the records that the player's database lacks, and converts scrolls of the old kind. A failure ends the upgrade,
    /// and the next start continues from that point.
    /// </summary>
    public virtual void dbVersionCheck()
    {
        try
        {
            lock (Database.gate) upgrade(d.db, d.db["playerInfo"], new PlayerDefaults(d.serverTime));
        }
        catch (Exception exception)
        {
            Log.Error(" dbVersionCheck 初始化失败 " + exception);
        }
    }

    private void upgrade(XSONObject db, XSONObject player, PlayerDefaults defaults)
    {
        defaults.Add(player, "dailyTask");
        if (defaults.Fill(player["notice"], "notice", "n34Finished")) xDebug.LogError("增加 25-34 notice key");
        if (defaults.Add(player, "nextShareNotice")) xDebug.LogError("nextShareNotice 增加");
        if (defaults.Add(player, "storeReviewed", "storeReviewDeclined", "storeReviewNextNotice")) xDebug.LogError("storeReview 相关字段 增加");
        defaults.Add(player, "fbImageCache");
        addStarNeeds(db["Buildings"]["Barrack"]);
        defaults.Add(player, "vip");
        if (preferLng == "CN" && !player.HasField(clientVersion + "UpgradeNoticed")) player.SetField(clientVersion + "UpgradeNoticed", false);
        defaults.Add(player, "winRate");
        defaults.Add(player, "rateBattles");
        if (!player.HasField("dailyResourceControl")) player.SetField("dailyResourceControl", newResourceControl(defaults));
        if (defaults.Add(player, "king")) sync.setKingData();
        if (defaults.Add(player, "arena")) sync.setArenaData();
        defaults.Add(player, "helpDisable");
        if (defaults.Add(player, "dailyRewards")) sync.setDailyRewards();
        inventoryUpgrade();
        if (isPlayerInBrotherhood() && isPresident() && !db["brotherhood"].HasField("inventoryV2")) r.brotherhoodUpgradeInventoryV2();
        defaults.Add(player, "pvpData");
        sync.setPVPData();
        defaults.Add(player, "broCoin");
        defaults.Add(player, "broDonation");
        defaults.Add(player, Orders);
        if (!db["units"]["lightInfantry"].HasField("currentPower")) recountUnitPower();
        if (defaults.Add(player, "expedition")) sync.setExpedition();
        defaults.Add(player, "lngVersions");
        defaults.Add(player, "translationHelped");
        if (defaults.Add(player, "items")) sync.setPlayerItems();
        if (defaults.Fill(db["buff"], "buff", "lightInfantryAtk1Day")) sync.setBuff();
        if (!db["units"].HasField("broArmy")) db["units"].SetField("broArmy", XSONObject.obj);
        defaults.Add(player, "nextFreeChatReset", "chatWorldSend", "chatNationSend");
        defaults.Add(player, "honorNextReward");
        addBoughtSlots(player["king"]);
        redrawBonuses(player["king"]["policy"]);
        defaults.Add(player, "advancedBuff");
        if (!player.HasField("rts")) player.SetField("rts", newRealTimeRecord(defaults));
        defaults.Add(player, "syncKeys");
        defaults.Add(player, "treasureNext", "gemPkg1Purchased", "gemPkg2Purchased", "gemPkg3Purchased", "gemPkg4Purchased", "gemPkg5Purchased", "gemPkg6Purchased");
    }

    /// <summary>For each level of barracks, sets how many stars its soldiers must have earned before the next level can be built.</summary>
    private static void addStarNeeds(XSONObject barrack)
    {
        if (barrack["lv1"].HasField("starNeed")) return;
        for (var level = 1; level <= LastBarrack; level++)
            barrack["lv" + level].SetField("starNeed", level switch { <= 2 => 2, <= 5 => 3, <= 9 => 4, _ => 5 });
    }

    /// <summary>
    /// Makes the record of what the player has looted today. It includes the limits above which he keeps less loot, which depend on the
    /// palace's level.
    /// </summary>
    private XSONObject newResourceControl(PlayerDefaults defaults)
    {
        var control = defaults.Player["dailyResourceControl"].ToXSONObject();
        var limits = d.db["gameSettings"]["resControlv2"][palaceKey];
        foreach (var name in lootLimits) control.SetField(name, limits[name].GetNumber());
        return control;
    }

    private static void addBoughtSlots(XSONObject king)
    {
        if (king["policy"].HasField("gemBoughtSlot")) return;
        king["policy"].SetField("gemBoughtSlot", 0);
        king["equipment"].SetField("gemBoughtSlot", 0);
    }

    /// <summary>
    /// Draws another second bonus for each policy whose own has been removed from the table. With many policies for faster alchemy, for example, it took no time.
    /// </summary>
    private void redrawBonuses(XSONObject policies)
    {
        if (kingConfig("policy").At("buffTypes") is not { Count: > 0 } bonuses) return;
        foreach (var id in kingItemNames("policy"))
        {
            if (policies.Text(id, "attachBuffType") is not { Length: > 0 } own || bonuses.list.Any(bonus => bonus.str == own)) continue;
            policies[id].SetField("attachBuffType", bonuses[random.Next(bonuses.Count)].str);
            sync.setKingData();
        }
    }

    private XSONObject newRealTimeRecord(PlayerDefaults defaults)
    {
        var record = defaults.Player["rts"].ToXSONObject();
        record.SetField("maxPopulation", d.db["playerInfo"]["maxPopulation"].GetNumber());
        return record;
    }
}
