/*
 * Turns reward records into changes of the player's data. A list is claimed record by record
 * through the method for a single reward, which books the reward first and only then builds the
 * optional toast from the text that the booking returned. The booking branches on the record's
 * type, and each branch picks its own counters and wording. Records may be changed while they are
 * claimed, so code that reads them afterwards sees what was really booked.
 */
namespace Quorvel.Client;

/// <summary>
/// A reward is a record whose "type" says what is given. Claiming a reward adds it to what the player has. The caller must save afterward, because the game
/// doesn't save automatically when only gold or another stored resource has changed.
/// </summary>
public partial class DataEngine
{
    public virtual void claimRewardInXSONArray(XSONObject rewardsArray, bool showNotice)
    {
        if (allowDebug) xDebug.LogError($"claimRewardInXSONArray 数量 {rewardsArray.Count} 内容 {rewardsArray.ToLogString()}");
        // Order matters for stored resources: with room for 100, two records of 80 book 80 and
        // then 20.
        for (var at = 0; at < rewardsArray.Count; at++)
        {
            if (allowDebug) xDebug.LogError($" claimRewardInXSON index {at} content {rewardsArray[at].ToLogString()}");
            claimRewardInXSON(rewardsArray[at], showNotice);
        }
    }

    /// <summary>
    /// The reward is given whether or not a notice is wanted; the flag decides only about the
    /// toast.
    /// </summary>
    public virtual void claimRewardInXSON(XSONObject reward, bool showNotice)
    {
        if (allowDebug) xDebug.LogError($" claimRewardInXSON reward {reward.ToLogString()}");
        var notice = claim(reward);
        if (!showNotice) return;
        u.toastMsgFast.initVars();
        u.toastMsgFast.toast(lng.getText("RewardClaimMsg").Replace("[1]", " " + u.getLightGreenText(notice)));
        u.fastToastUI.Active = true;
    }

    /// <summary>Gives the player the reward, and returns a description of it in his language.</summary>
    private string claim(XSONObject reward)
    {
        var king = player["king"];
        // Slot rewards are counted by "slotCount" and resources by "amount"; a scroll or item uses
        // neither, as each record stands for one piece.
        var (type, amount, count) = (reward.Text("type"), reward.Long("amount"), reward.Int("slotCount"));
        var (id, quality, index) = (reward.Text("slotID"), reward.Text("slotQuality"), reward.Text("index"));
        switch (type)
        {
            case "policyItem" or "equipmentItem":
                sync.setKingData();
                // The type plus "s" names the collection, so "policyItem" goes to "policyItems";
                // each quality of an id has its own counter there.
                king[type + "s"][id + quality].IncNumber(count);
                var kind = type == "policyItem" ? "policy" : "equipment";
                // Daily loot grows by worth, not by pieces. The cast comes before the
                // multiplication, so that a large count can't overflow an int.
                king[kind]["dailyLoot"].IncNumber((long)count * worthOf(qualityStrToInt(quality)));
                return coloured();
            case "pearl":
                sync.setKingData();
                // Quality plays no part in this key, and the daily counter below grows by pieces,
                // without worthOf.
                king["policyItems"]["pearl"].IncNumber(count);
                king["policy"]["dailyPearlLoot"].IncNumber(count);
                return named(id) + " +" + count;
            case "obsidian":
                sync.setKingData();
                king["equipmentItems"]["obsidian"].IncNumber(count);
                king["equipment"]["dailyObsidianLoot"].IncNumber(count);
                return named(id) + " +" + count;
            case "sceptre":
                sync.setKingData();
                king[id + quality].IncNumber(count);
                king["dailySceptre" + quality + "Loot"].IncNumber(count);
                king["totalSceptre" + quality + "Loot"].IncNumber(count);
                return coloured();
            case "money":
                return stored("Gold");
            case "material":
                return stored("Material");
            case "civilizationRes":
                return stored("CivPoints");
            case "timeSand":
                return stored("Timesand");
            case "gem":
                xDebug.LogError($" gem!!!! {reward.ToLogString()}");
                // Unlike the stored resources, gems have no upper limit in incGem, so the full
                // amount is reported.
                incGem(amount);
                analysisEvent("GemFromClaimRewardInXSON", "", "", amount);
                return lng.getText("Gem") + " +" + amount;
            case "arenaCoin":
                player["arena"]["arenaCoin"].IncNumber((int)amount);
                sync.setArenaData();
                return "";
            case "scroll":
                d.db["scrolls"][index].SetField("scrollStatus", 1);
                d.db["scrolls"][index]["lv1Count"].IncNumber(1);
                sync.setScroll(index);
                return named(index) + "Lv.1 +1";
            case "item":
                d.db["items"][index]["count"].IncNumber(1);
                d.db["items"][index]["getCount"].IncNumber(1);
                sync.setItem(index);
                return named(index) + " +1";
            default:
                // An unknown type gives nothing but doesn't throw, so the rest of a list is still
                // claimed.
                xDebug.LogError($"收到无效数据 {reward.ToLogString()}");
                return "";
        }

        // The player is shown only the amount that fit into the store.
        string stored(string name)
        {
            var booked = earn(type, amount);
            // CtlRewardUIItem adds up "amount" for its card, so a record shown after claiming
            // gives the booked number: if 120 of 500 fit, it says 120.
            if (booked != amount) reward.SetField("amount", booked);
            return lng.getText(name) + " +" + booked;
        }

        string named(string thing) => lng.getText(thing + "Name");
        string coloured() => lng.getText("Quality" + quality) + " - " + named(id) + " +" + count;
    }
}
