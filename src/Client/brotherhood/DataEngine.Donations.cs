namespace Quorvel.Client;

/// <summary>What a member gives to his brotherhood. He gets coins for the brotherhood's shop in return.</summary>
public partial class DataEngine
{
    private static readonly string[] giftKinds = ["resource", "scroll", "compoundScroll", "item"];

    /// <summary>Gives goods to the brotherhood. If the player has less of something than he chose to give, he gives none of it.</summary>
    public virtual void donateToBrotherhood(XSONObject donationInfo)
    {
        try
        {
            foreach (var kind in giftKinds)
                foreach (var id in donationInfo[kind].keys.ToArray())
                {
                    var wanted = donationInfo.Long(kind, id);
                    var amount = wanted > 0 && givable(kind, id) >= wanted ? wanted : 0;
                    if (amount == 0 && wanted != 0) xDebug.LogError($"what happened~ {id}");
                    else if (kind == "resource" && allowDebug) xDebug.Log($"donateToBrotherhood resource {id} value {amount}");
                    if (amount > 0 || kind == "resource") donationInfo[kind].SetField(id, amount);
                    else donationInfo[kind].RemoveField(id);
                }
            if (allowLog) xDebug.Log("Donation info 2:" + donationInfo);
            // The order is sent even when there was nothing to give, because the answer brings the brotherhood's latest record. The
            // order names the player's brotherhood, because he may belong to another one by the time it arrives.
            order(nameof(r.donateToBrotherhood), donationInfo.deepClone().With(("ubid", getUBID())), takenFor(donationInfo));
        }
        catch (Exception exception)
        {
            ExceptionHandler(exception);
        }
    }

    /// <summary>What the order takes from the player: the gift and, as a negative amount, the coins that he gets for it at once.</summary>
    private XSONObject takenFor(XSONObject gift)
    {
        var worth = new GiftWorth(this, gift);
        xDebug.Log($"玩家捐赠总点数 {worth.Points} 换算成 coin {worth.Coins}");
        return gift.deepClone().With(("broCoin", -worth.Coins));
    }

    public virtual void donateToBrotherhoodCallback(BSONObject reply)
    {
        takeBroData(reply, nameof(donateToBrotherhoodCallback) + " success!");
        if (reply["order"]?.ToXSONObject() is not { } gift || !giftKinds.Any(kind => gift[kind].list.Any(static amount => amount.Long() > 0))) return;
        if (!succeeded(reply))
        {
            u.toast(lng.getText("BroDonationRefused"), "red");
            return;
        }
        var coins = new GiftWorth(this, gift).Coins;
        u.toast(coins > 0 ? lng.getText("BroDonationNotice").Replace("[1]", coins.ToString()) : lng.getText("BroDonationThanks"), "green");
        incDailyTaskNumber(CoinTask, coins);
        player["broDonation"].IncNumber(1);
        updateQuests();
        miss.donate(gift["resource"], reply["orderedAt"].n);
    }

    /// <summary>How much of a resource, or how many copies of a scroll or an item, the player has.</summary>
    internal long givable(string kind, string id) => kind switch
    {
        "resource" => player.Long(id, "curPoints"),
        "item" => d.db.Long("items", id, "count"),
        _ => d.db.Long(NumberedIDs.Section(kind), id, "lv1Count"),
    };
}
