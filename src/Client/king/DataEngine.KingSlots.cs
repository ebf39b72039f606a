namespace Quorvel.Client;

/// <summary>
/// Policies and equipment have an effect only while they are in a slot of their kind, "policy" or "equipment". Levels of the palace, VIP levels
/// and gems open more slots.
/// </summary>
public partial class DataEngine
{
    private static readonly string[] kingKinds = ["policy", "equipment"];

    /// <summary>The player's record of his policies or of his equipment: the items by name, the slots, and the upgrades in progress.</summary>
    private XSONObject king(string type) => player.At("king", type);

    private XSONObject kingConfig(string type) => d.db.At("gameSettings", type == "policy" ? "policyConfig" : type == "equipment" ? "equipmentConfig" : type + "Config");

    /// <summary>The names of all policies or of all equipment, in the order of their table.</summary>
    public FieldNames kingItemNames(string type) => kingConfig(type).At(type == "policy" ? "policies" : "equipments").keys;

    /// <summary>Counts the open slots again. If fewer are open than before, the items in the closed slots stay there and keep their effect.</summary>
    public virtual void checkKingSlotUnlock()
    {
        var (palace, vip) = (palaceKey, vipKey);
        int given(string type, string level) => kingConfig(type).Int("slotUnlockCondition", level);
        xDebug.Log($" 更新 君主slot数量 policyPalaceUnlock {given("policy", palace)} policyVIPUnlock {given("policy", vip)}"
            + $" equipmentPalaceUnlock {given("equipment", palace)} equipmentVIPUnlock {given("equipment", vip)}");
        foreach (var type in kingKinds)
        {
            if (king(type) is not { } own) continue;
            var open = given(type, palace) + given(type, vip) + own.Int("gemBoughtSlot");
            own.SetField("unlockedSlot", open);
            var slots = own["slotData"];
            while (slots.Count < open) slots.Add("");
            if (type == "policy" && allowDebug) xDebug.Log("更新 君主 slotData数据 当前数量 " + slots.Count);
        }
        sync?.setKingData();
        refreshKing();
    }

    public virtual int getKingUnlockedSlotCount(string slotType) => king(slotType).Int("unlockedSlot");

    /// <summary>What opens the next slots: first higher levels of the palace, then higher VIP levels, then gems.</summary>
    public virtual XSONObject getUnlockConditions(string slotType)
    {
        var conditions = levelsWithMore(kingConfig(slotType).At("slotUnlockCondition"));
        var price = getKingSlotPrice(slotType);
        for (var slot = 0; slot < 10; slot++) conditions.Add(XSONObject.obj.With(("unlockType", "gem"), ("price", price)));
        return conditions;
    }

    /// <summary>The levels that open more slots and that the player hasn't reached yet: first those of the palace, then VIP levels.</summary>
    private XSONObject levelsWithMore(XSONObject places)
    {
        var conditions = XSONObject.arr;
        byLevel("palaceLv", "th", palaceLv, HighestPalaceLevel);
        byLevel("vipLv", "v", getVIPLevel(), HighestVIPLevel);
        return conditions;

        void byLevel(string unlockType, string key, int from, int to)
        {
            for (var level = from + 1; level <= to; level++)
                if (places.Int(key + level) != places.Int(key + (level - 1))) conditions.Add(XSONObject.obj.With(("unlockType", unlockType), (unlockType, level)));
        }
    }

    /// <summary>Puts an item into a slot and removes it from the slot where it was before. An empty name empties the slot.</summary>
    public virtual void changeSlotData(string slotType, int slotIndex, string newID)
    {
        var slots = king(slotType)["slotData"];
        if (slotIndex < 0 || slotIndex >= slots.Count)
        {
            xDebug.LogError($"changeSlotData slotIndex 越界 {slotIndex} slotType {slotType}");
            return;
        }
        for (var at = 0; at < slots.Count; at++)
        {
            if (slots[at].str != newID) continue;
            slots[at].str = "";
            break;
        }
        slots[slotIndex].str = newID;
        XSONObject.setWritable("$.playerInfo.king.slotData", false);
        sync.setKingData();
        bm.updateKingBuff();
        syncLocalDB();
        tellSoon();
    }

    public virtual string getSlotID(string slotType, int slotIndex)
    {
        var slots = king(slotType).At("slotData");
        if (slotIndex >= 0 && slotIndex < slots?.Count) return slots[slotIndex].str ?? "";
        xDebug.LogError($"getSlotID slotIndex 越界 {slotIndex} slotType {slotType}");
        return "";
    }

    /// <summary>Whether the item is in an open slot.</summary>
    public bool isInKingSlot(string slotType, string id)
    {
        var slots = king(slotType)["slotData"];
        for (var at = 0; at < slots.Count && at < getKingUnlockedSlotCount(slotType); at++)
            if (slots[at].str == id) return true;
        return false;
    }

    internal int getKingSlotPrice(string slotType) => d.db.Int("gameSettings", slotType + "SlotPrice");

    /// <summary>Opens one more slot, which costs gems. Returns false if the player has too few.</summary>
    public virtual bool buyKingSlot(string slotType)
    {
        var price = getKingSlotPrice(slotType);
        if (player.Long("gem") < price) return false;
        incGem(-price);
        analysisEvent("GemUnlockKingSlot", slotType, "", -price);
        king(slotType)["gemBoughtSlot"].IncNumber(1);
        checkKingSlotUnlock();
        syncLocalDB();
        return true;
    }
}
