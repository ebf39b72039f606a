namespace Quorvel.Client;

/// <summary>Everything that the game can offer the player for gems.</summary>
public partial class DataEngine
{
    /// <summary>A time long ago. Work whose end is set to this time is finished at the next check.</summary>
    private const int AtOnce = 100;

    /// <param name="Deed">The key of the text on the button that accepts the offer.</param>
    /// <param name="IsDue">Whether there is still something to pay for: work may have ended while the player was thinking.</param>
    /// <param name="Do">Gives the player what he pays for.</param>
    /// <param name="Tell">Called after the player has paid: marks the change for upload if necessary, and reports the price to the statistics.</param>
    private sealed record GemUse(string Deed, Func<bool> IsDue, Action Do, Action Tell);

    /// <summary>The key of the text on the prompt's button.</summary>
    internal string gemDeed => gemUses.TryGetValue(gemUsageInfo.Text("mode"), out var use) ? use.Deed : "Sure";

    private Dictionary<string, GemUse> gemUses => field ??= new()
    {
        ["finishBuilding"] = ends(() => d.db.At("buildings", prepared("buildingID")), "upgradeUntil", () =>
        {
            sync.setBuilding();
            notePrice("gemFinishBuilding", prepared("buildingID"));
        }),
        ["finishStrategyUpgrading"] = ends(() => d.db.At("strategies", prepared("strategyID")), "upgradeUntil", () =>
        {
            sync.setStrategy();
            notePrice("gemFinishStrategyUpgrading", prepared("strategyID"));
        }),
        ["finishCivilizationUpgrading"] = ends(() => d.db.At("civilizations", "civilization" + prepared("civilizationID")), "upgradeUntil", () =>
        {
            sync.setCivilizations();
            analysisEvent("gemFinishCivilizationUpgrading", "", prepared("civilizationID"), 1);
            notePrice("gemFinishCivilizationUpgrading");
        }),
        ["finishScrollUpgrading"] = ends(() => d.db["scrolls"], "harvestTime", () => notePrice("gemFinishScrollUpgrading")),
        ["finishScrollActivate"] = ends(() => d.db.At(prepared("scrollType") + "s", prepared("scrollIndex")), "activatingUntil", () =>
        {
            if (prepared("scrollType") == "scroll") sync.setScroll(prepared("scrollIndex"));
            else sync.setCompoundScroll(prepared("scrollIndex"));
            notePrice("finishScrollActivate");
        }),
        ["clearCampaignCD"] = new("BtnEndWait", () => !isAICampaignAvaiable(), () => d.db["battles"].SetField("aiNextAvaiable", AtOnce), () => notePrice("clearCampaignCD", "")),
        ["clearExpeditionCD"] = new("BtnEndWait", () => getExpeditionCountdown() > 0, endExpeditionPause, () => notePrice("clearExpeditionCD", "")),
        ["openChest"] = new("Open", () => chests.Flag("openingChest"), openChestAtOnce, () => notePrice("gemOpenChest", chests.Int("openingChestID").ToString())),
        ["buyStamina"] = new("BtnRefill", () => missingStamina > 0, () => incStamina(gemUsageInfo.Int("add")), () =>
        {
            sync.setPVPData();
            ctlBattleUI?.updateStaminaUI();
            notePrice("buyStamina");
        }),
        ["refillResource"] = new(
            "BtnBuy", () => resourceVacancy(prepared("resType")) > 0, () => incResource(prepared("resType"), gemUsageInfo.Long("resCount")),
            () => notePrice("gemRefillResource" + prepared("resType"))),
        ["buyScrollMaterial"] = gives("BtnBuy", giveScrollMaterial, () => notePrice("buyScrollMaterial")),
        ["finishAdvantage"] = new("BtnFinishNow", () => isKingAtWork(prepared("type"), prepared("advantageID"), prepared("attrType")), finishAdvantage, tellFinishedAdvantage),
        ["randomAttr"] = gives("BtnRandom", () => randomKingAdvantageAttachAttr(prepared("type"), prepared("advantageID")), () =>
        {
            u.tellDrawn(prepared("type"), prepared("advantageID"));
            notePrice("gemRandomAttr", prepared("advantageID"));
        }),
        ["buyKingMainAttrItems"] = gives("BtnBuy", giveKingMaterial, () => notePrice("buyKingMainAttrItems")),
    };

    private string prepared(string field) => gemUsageInfo.Text(field);

    private static GemUse gives(string deed, Action give, Action tell) => new(deed, () => true, give, tell);

    /// <summary>A use of gems that finishes work at once.</summary>
    private static GemUse ends(Func<XSONObject> work, string end, Action tell) => new("BtnFinishNow", () => work().Long(end) != 0, () => work().SetField(end, AtOnce), tell);

    /// <summary>Gives the player everything that is missing for a scroll, even if his stores have no space for it.</summary>
    private void giveScrollMaterial()
    {
        foreach (var part in (ReadOnlySpan<string>)["com1", "com2"])
            if (prepared(part + "ID") is not "" and var id)
            {
                d.db["scrolls"][id]["lv1Count"].IncNumber(gemUsageInfo.Long(part + "Number"));
                sync.setScroll(id);
            }
        foreach (var part in (ReadOnlySpan<string>)["item1", "item2"])
            if (prepared(part + "ID") is not "" and var id)
            {
                d.db["items"][id]["count"].IncNumber(gemUsageInfo.Long(part + "Number"));
                sync.setItem(id);
            }
        foreach (var resource in (ReadOnlySpan<string>)["money", "timeSand"]) player[resource]["curPoints"].IncNumber(gemUsageInfo.Long(resource));
        xDebug.Log($"{gemUsageInfo.ToLogString()}");
    }

    /// <summary>Reports the price to the statistics and, if there is a label, what it was paid for.</summary>
    private void notePrice(string category, string label = null)
    {
        analysisEvent(category, "", "price", gemUsageInfo.Long("price"));
        if (label is not null) analysisEvent(category, "", label, 1);
    }
}
