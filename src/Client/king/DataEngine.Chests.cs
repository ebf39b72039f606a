namespace Quorvel.Client;

/// <summary>
/// The player's chests wait in a row, the oldest first. A chest is identified by its place in the row. When it is emptied, those after it
/// move up.
/// </summary>
public partial class DataEngine
{
    /// <summary>The kinds of chests that the player can earn once a day, in the order in which the screen lists them.</summary>
    private static readonly string[] dailyChests = ["campaign", "match", "worldWar", "share", "special"];

    /// <summary>The field for the number of the day's VIP chests that are still waiting for a free place.</summary>
    private const string VIPChestsDue = "vipChestsDue";

    private static readonly string[] specialChestValues = ["lastSeconds", "maxClickPerSecond", "maxItemRound", "maxKingAdvantageRound", "vipPrice", "vipOperations"];

    internal XSONObject chests => player["king"]["chest"];
    private XSONObject chestSettings => d.db.At("gameSettings", "dailyChestControl");
    private XSONObject chestPlaces => chestSettings.At("slotUnlockCondition");

    public virtual int getChestUnlockCount() => chests.Int("unlockedSlot");

    public virtual int getOccupiedChestCount() => chests["slotData"].Count;

    /// <summary>Recalculates how many places for chests the player has. If a new day has begun, he can earn each kind of chest again.</summary>
    public virtual void checkChestSlotUnlock()
    {
        var (palace, vip) = (chestPlaces.Int(palaceKey), chestPlaces.Int(vipKey));
        if (allowDebug) xDebug.Log(" 更新 chest slot数量 palaceUnlock " + palace + " VIPUnlock " + vip);
        chests.SetField("unlockedSlot", palace + vip);
        if (isDayOver(chests, "nextChestReset"))
        {
            foreach (var kind in (ReadOnlySpan<string>)["campaign", "match", "worldWar", "special"]) chests.SetField(kind + "ChestOpened", false);
            foreach (var kind in dailyChests) chests.SetField(kind + "ChestGot", false);
            addLoginVIPChest();
        }
        bringVIPChests();
        sync.setKingData();
    }

    /// <summary>Lets the player earn each kind of chest again when a new day begins while the game is running.</summary>
    private void checkChestReset()
    {
        if (player.At("king", "chest") is { } row && d.serverTime >= row.Long("nextChestReset")) checkChestSlotUnlock();
    }

    /// <summary>Grants the new day's VIP chests. Yesterday's VIP chests are lost if they are still waiting for a free place.</summary>
    public virtual void addLoginVIPChest()
    {
        var count = chestPlaces.Int(vipKey);
        xDebug.LogError("=============== vip 应得宝箱数量 " + count);
        chests.SetField(VIPChestsDue, count);
        if (count == 0) return;
        bringVIPChests();
        sync.setKingData();
    }

    /// <summary>VIP chests never take more places than the VIP level gives, so that chests from battles find room, too.</summary>
    private bool hasPlaceForVIPChest =>
        getOccupiedChestCount() < getChestUnlockCount() && chests["slotData"].list.Count(static chest => chest.Text("type") == "vipChest") < chestPlaces.Int(vipKey);

    /// <summary>Adds as many of the waiting VIP chests as there are places for them now.</summary>
    private void bringVIPChests()
    {
        for (var due = chests.Int(VIPChestsDue); due > 0 && hasPlaceForVIPChest; due--)
        {
            addChest("vipChest");
            chests.SetField(VIPChestsDue, due - 1);
            xDebug.LogError("=============== addChest vip 宝箱数量 " + due);
        }
    }

    /// <summary>Adds a chest if the player can still earn one of its kind today. If no place is free, he can earn it later that day instead.</summary>
    public virtual void addChest(string chestType)
    {
        var settings = chestSettings[chestType];
        var chest = XSONObject.obj.With(("openTime", settings.Int("openTime")), ("type", chestType), ("canActivate", false));
        if (chestType == "specialChest")
            foreach (var value in specialChestValues) chest.SetField(value, settings.Int(value));
        if (getOccupiedChestCount() >= getChestUnlockCount()) return;

        var isDue = chestType switch
        {
            "campaignChest" or "worldWarChest" or "matchChest" or "shareChest" => !chests.Flag(chestType + "Got"),
            "specialChest" => chests.Flag("matchChestGot") && chests.Flag("campaignChestGot") && chests.Flag("worldWarChestGot") && !chests.Flag("specialChestGot"),
            _ => chestType == "vipChest",
        };
        if (isDue)
        {
            if (allowDebug) xDebug.Log(" addChest， 最大chest数量 " + getChestUnlockCount() + " 当前slot占用 " + getOccupiedChestCount() + " 增加一个chest ");
            if (chestType != "vipChest") chests.SetField(chestType + "Got", true);
            chests["slotData"].Add(chest);
            u.ctlNoticeSystem?.newChestAdded = true;
        }
        sync.setKingData();
    }

    /// <summary>The next palace levels and VIP levels that open more places.</summary>
    public virtual XSONObject getChestSlotUnlockConditions() => levelsWithMore(chestPlaces);

    /// <summary>The kinds of chests that the player can still earn today.</summary>
    public virtual XSONObject getChestAddConditions()
    {
        var conditions = XSONObject.arr;
        foreach (var kind in dailyChests)
            if (kind == "share" && disableShare) xDebug.LogError(" 特殊安卓版本 或者arb版本，跳过share宝箱分配");
            else if (!chests.Flag(kind + "ChestGot")) conditions.Add(XSONObject.obj.With(("unlockType", kind)));
        return conditions;
    }
}
