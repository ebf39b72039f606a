namespace Quorvel.Client;

/// <summary>What a member gives to his brotherhood, for coins of its shop.</summary>
public partial class DataEngine
{
    /// <summary>Of what the player doesn't have so much, nothing is given.</summary>
    public virtual void donateToBrotherhood(XSONObject donationInfo)
    {
        try
        {
            var (rules, points) = (d.db.At("gameSettings", "broControl"), 0L);
            var resources = donationInfo["resource"];
            foreach (var name in resources.keys)
            {
                var amount = taken(player.At(name), "curPoints", resources.Long(name));
                if (amount == 0 && resources.Long(name) != 0) xDebug.LogError("what happened~ " + name);
                resources.SetField(name, amount);
                points += amount * rules.Int(name switch { "money" => "moneyMulti", "material" => "materialMulti", "timeSand" => "timeSandMulti", "civilizationRes" => "civResMulti", _ => "" });
                if (allowDebug) xDebug.Log($"donateToBrotherhood resource {name} value {amount}");
            }
            foreach (var (kind, counter, worth) in (ReadOnlySpan<(string, string, string)>)[("scroll", "lv1Count", "scrollMulti"), ("compoundScroll", "lv1Count", "scrollMulti"), ("item", "count", "itemMulti")])
                foreach (var id in donationInfo[kind].keys.ToArray())
                {
                    var amount = taken(d.db.At(kind + "s", id), counter, donationInfo.Long(kind, id));
                    if (amount == 0) donationInfo[kind].RemoveField(id);
                    else donationInfo[kind].SetField(id, amount);
                    points += amount * rules.Int(worth);
                }
            if (allowLog) xDebug.Log("Donation info 2:" + donationInfo);

            var coins = Round.ToInt((float)points / rules.Int("donationPerCoin"));
            xDebug.Log($"玩家捐赠总点数 {points} 换算成 coin {coins}");
            if (coins > 0)
            {
                incBroCoin(coins);
                u.toast(lng.getText("BroDonationNotice").Replace("[1]", coins.ToString()), "green");
            }
            player["broDonation"].IncNumber(1);
            donationInfo.SetField("syncKey", Guid.NewGuid().ToString());
            orderFromBrotherhood(nameof(r.donateToBrotherhood), donationInfo.ToBSONObject());
            miss.donate(resources);
        }
        catch (Exception exception)
        {
            ExceptionHandler(exception);
        }

        static long taken(XSONObject stock, string counter, long amount)
        {
            if (amount <= 0 || stock.Long(counter) < amount) return 0;
            stock[counter].IncNumber(-amount);
            return amount;
        }
    }
}
