namespace Quorvel.Client;

/// <summary>An attack is an order: what it takes is gone at the press, and back when the server doesn't fight it.</summary>
public partial class DataEngine
{
    private const string Attack = "attack";

    /// <summary>What the attack takes that the player begins.</summary>
    private XSONObject attackPrice = XSONObject.obj;

    /// <summary>The server fights one battle at a time for a player, and would never hear of another attack.</summary>
    public virtual bool isAttackUnderWay() => attackTargets.Count > 0 || attacking || isOrdered(nameof(r.normalBattle));

    internal void orderAttack(BSONObject request)
    {
        order(nameof(r.normalBattle), request.ToXSONObject(), XSONObject.obj.With((Attack, attackPrice)), isAwaited: true);
        attackPrice = XSONObject.obj;
    }

    private void noteAttackPrice(string type, long price, long until = 0) => attackPrice.Set(("type", type), ("price", price), ("until", until));

    /// <summary>The one revenge that the report of an attack allows is used with this one.</summary>
    internal void noteRevenge(string urid) => attackPrice.SetField("revenge", urid);

    /// <summary>Gives back what an attack took that wasn't fought.</summary>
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
                // The pause after the day's last battle has passed since: all of them are new.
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
        getDefenseReportByURID(paid.Text("revenge"))?.SetField("canRevenge", true);
        d.db["battles"].Set(("matchBattling", false), ("matchBattlingUntil", 0));
        syncLocalDB();
    }
}
