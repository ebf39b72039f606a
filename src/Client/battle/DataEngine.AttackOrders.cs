namespace Quorvel.Client;

/// <summary>Attacks are sent as orders: the player pays when he presses the button, and gets the price back if the server doesn't fight the battle.</summary>
public partial class DataEngine
{
    private const string Attack = "attack";

    /// <summary>The price of the attack that the player is beginning.</summary>
    private XSONObject attackPrice = XSONObject.obj;

    /// <summary>Whether the server still has to answer the player's last attack. Until it does, he can't begin another one.</summary>
    public virtual bool isAttackUnderWay() => attackTargets.Count > 0 || attacking || isOrdered(nameof(r.normalBattle));

    internal void orderAttack(BSONObject request)
    {
        order(nameof(r.normalBattle), request.ToXSONObject(), XSONObject.obj.With((Attack, attackPrice)), isAwaited: true);
        attackPrice = XSONObject.obj;
    }

    private void noteAttackPrice(string type, long price, long until = 0) => attackPrice.Set(("type", type), ("price", price), ("until", until));

    /// <summary>Gives back the price of an attack that wasn't fought.</summary>
    private void returnAttackPrice(XSONObject paid)
    {
        var price = paid.Int("price");
        switch (paid.Text("type"))
        {
            case "stamina":
                pvpData["currentStamina"].IncNumber(price);
                pvpData.SetField("usedStamina", Math.Max(0, pvpData.Long("usedStamina") - price));
                sync.setPVPData();
                break;
            case "campaign":
                // The pause after the day's last battle is over by now, so all battles are available again anyway.
                if (d.db.Long("battles", "aiNextAvaiable") != 0 && isAICampaignAvaiable()) break;
                d.db["battles"].Set(("aiBattleCount", price), ("aiNextAvaiable", paid.Long("until")));
                break;
            case "timeSand" or "gem":
                player["arena"].SetField("attackTimes", Math.Max(1, player.Long("arena", "attackTimes") - 1));
                if (paid.Text("type") == "timeSand") player["timeSand"]["curPoints"].IncNumber(price);
                else incGem(price);
                sync.setArenaData();
                break;
        }
        getDefenseReportByURID(paid.Text(Revenge))?.SetField("canRevenge", true);
        d.db["battles"].Set(("matchBattling", false), ("matchBattlingUntil", 0));
        syncLocalDB();
    }
}
