using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Gems pay for what would take time. A request prepares <see cref="gemUsageInfo"/> and opens the prompt, which then confirms.</summary>
public partial class DataEngine
{
    [Scene] public SceneObject gemUsageUI;
    [Scene("gemUsageUI")] public CtlGemUsageUI ctlGemUsageUI;

    /// <summary>An end that has long passed: what waits for it is done at its next look.</summary>
    private const int AtOnce = 100;

    /// <summary>Offers to finish a building's work now. Nothing opens when there is none.</summary>
    public virtual void gemRequestFinishBuilding(string newMode, string buildingID, string msg)
    {
        var building = d.db.At("buildings", buildingID);
        gemUsageInfo = newGemUsage(newMode, msg);
        gemUsageInfo.SetField("buildingID", buildingID);
        offerGemUsage(building.Flag("upgrading") ? calcTimeToGem(building.Long("upgradeUntil") - d.serverTime) : 0);
    }

    /// <summary>The price counts the pause twice.</summary>
    public virtual void gemRequestClearCampaignCD()
    {
        gemUsageInfo = newGemUsage("clearCampaignCD", lng.getText("GemRequestGeneral"));
        offerGemUsage(calcTimeToGem(2 * getAICampaignCountdown()));
    }

    /// <summary>Offers as much stamina as is missing.</summary>
    public virtual void gemRequestBuyStamina()
    {
        var settings = d.db.At("gameSettings", "pvpControl");
        var missing = Math.Max(0, settings.Int("maxStamina") - pvpData.Int("currentStamina"));
        gemUsageInfo = newGemUsage("buyStamina", lng.getText("RefillConfirm"));
        gemUsageInfo.SetField("add", missing);
        offerGemUsage(calcTimeToGem(60_000L * missing * settings.Int("staminaMinPrice")));
    }

    /// <summary>Does and pays what was prepared. False when there are too few gems, or nothing is left to do.</summary>
    public virtual bool doGemUsage()
    {
        var (mode, price) = (gemUsageInfo.Text("mode"), gemUsageInfo.Int("price"));
        if (player.Long("gem") < price || !applyGemUsage(mode)) return false;
        incGem(-price);
        var key = Guid.NewGuid().ToString();
        var report = BSONObject.obj;
        report.With(("syncKey", key), ("gem", price));
        r.updateGem(report);
        ramSynckeys.SetField(key, d.serverTime);
        ctlGemUsageUI.allowUpdate = false;
        gemUsageUI.Active = false;
        syncLocalDB();
        return true;
    }

    private bool applyGemUsage(string mode)
    {
        switch (mode)
        {
            case "finishBuilding":
                var id = gemUsageInfo.Text("buildingID");
                // It may have been finished while the player thought about it.
                if (d.db.At("buildings", id) is not { } building || !building.Flag("upgrading")) return false;
                building.SetField("upgradeUntil", AtOnce);
                sync.setBuilding();
                analysisEvent("gemFinishBuilding", "", "price", gemUsageInfo.Long("price"));
                analysisEvent("gemFinishBuilding", "", id, 1);
                return true;
            case "clearCampaignCD":
                d.db["battles"].SetField("aiNextAvaiable", AtOnce);
                analysisEvent(mode, "", "price", gemUsageInfo.Long("price"));
                analysisEvent(mode, "", "", 1);
                return true;
            case "buyStamina":
                incStamina(gemUsageInfo.Int("add"));
                sync.setPVPData();
                ctlBattleUI?.updateStaminaUI();
                analysisEvent(mode, "", "price", gemUsageInfo.Long("price"));
                return true;
            case "finishScrollActivate":
                var (type, scroll) = (gemUsageInfo.Text("scrollType"), gemUsageInfo.Text("scrollIndex"));
                if (!isScrollActivating(type, scroll)) return false;
                scrollRecord(type, scroll).SetField("activatingUntil", AtOnce);
                tellScroll(type, scroll);
                analysisEvent(mode, "", "price", gemUsageInfo.Long("price"));
                return true;
            case "buyScrollMaterial":
                giveScrollMaterial();
                analysisEvent(mode, "", "price", gemUsageInfo.Long("price"));
                return true;
            default:
                xDebug.LogError("unknown gemUsageInfo mode");
                return false;
        }
    }

    /// <summary>All that a scroll lacks, even where there is no room for it.</summary>
    private void giveScrollMaterial()
    {
        foreach (var part in (ReadOnlySpan<string>)["com1", "com2"])
            if (gemUsageInfo.Text(part + "ID") is not "" and var id)
            {
                d.db["scrolls"][id]["lv1Count"].IncNumber(gemUsageInfo.Long(part + "Number"));
                sync.setScroll(id);
            }
        foreach (var part in (ReadOnlySpan<string>)["item1", "item2"])
            if (gemUsageInfo.Text(part + "ID") is not "" and var id)
            {
                d.db["items"][id]["count"].IncNumber(gemUsageInfo.Long(part + "Number"));
                sync.setItem(id);
            }
        foreach (var resource in (ReadOnlySpan<string>)["money", "timeSand"]) player[resource]["curPoints"].IncNumber(gemUsageInfo.Long(resource));
    }

    private static XSONObject newGemUsage(string mode, string msg)
    {
        var usage = XSONObject.obj;
        usage.Set(("mode", mode), ("promMsg", msg));
        return usage;
    }

    private void offerGemUsage(int price)
    {
        gemUsageInfo.SetField("price", price);
        if (price == 0) return;
        ctlGemUsageUI.allowUpdate = true;
        gemUsageUI.Active = true;
    }
}
