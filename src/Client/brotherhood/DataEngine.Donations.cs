namespace Quorvel.Client;

/// <summary>What a member gives to his brotherhood, for coins of its shop.</summary>
public partial class DataEngine
{
    private static readonly string[] giftKinds = ["resource", "scroll", "compoundScroll", "item"];

    /// <summary>Of what the player doesn't have so much, nothing is given.</summary>
    public virtual void donateToBrotherhood(XSONObject donationInfo)
    {
        try
        {
            var isGift = false;
            foreach (var kind in giftKinds)
                foreach (var id in donationInfo[kind].keys.ToArray())
                {
                    var (wanted, amount) = (donationInfo.Long(kind, id), taken(kind, id, donationInfo.Long(kind, id)));
                    if (amount == 0 && wanted != 0) xDebug.LogError($"what happened~ {id}");
                    else if (kind == "resource" && allowDebug) xDebug.Log($"donateToBrotherhood resource {id} value {amount}");
                    isGift |= amount > 0;
                    if (amount > 0 || kind == "resource") donationInfo[kind].SetField(id, amount);
                    else donationInfo[kind].RemoveField(id);
                }
            if (allowLog) xDebug.Log("Donation info 2:" + donationInfo);

            var worth = new GiftWorth(this, donationInfo);
            xDebug.Log($"玩家捐赠总点数 {worth.Points} 换算成 coin {worth.Coins}");
            if (worth.Coins > 0)
            {
                incBroCoin(worth.Coins);
                u.toast(lng.getText("BroDonationNotice").Replace("[1]", worth.Coins.ToString()), "green");
            }
            else if (isGift) u.toast(lng.getText("BroDonationThanks"), "green");
            if (isGift)
            {
                player["broDonation"].IncNumber(1);
                updateQuests();
            }
            // Also when nothing was there to give: the answer brings the brotherhood as it is now.
            donationInfo.SetField("syncKey", Guid.NewGuid().ToString());
            orderFromBrotherhood(nameof(r.donateToBrotherhood), donationInfo.ToBSONObject());
            miss.donate(donationInfo["resource"]);
        }
        catch (Exception exception)
        {
            ExceptionHandler(exception);
        }

        long taken(string kind, string id, long amount)
        {
            if (amount <= 0 || givable(kind, id) < amount) return 0;
            var (stock, counter) = stockOf(kind, id);
            stock[counter].IncNumber(-amount);
            return amount;
        }
    }

    /// <summary>How much of it the player could give.</summary>
    internal long givable(string kind, string id) => stockOf(kind, id) is var (stock, counter) ? stock.Long(counter) : 0;

    private (XSONObject Stock, string Counter) stockOf(string kind, string id) => kind switch
    {
        "resource" => (player.At(id), "curPoints"),
        "item" => (d.db.At("items", id), "count"),
        _ => (d.db.At(NumberedIDs.Section(kind), id), "lv1Count"),
    };
}
