namespace Quorvel.Client;

/// <summary>
/// What an attack has cost stands in the player's record until its battle is known: one that was refused, or never reached the server
/// because the game ended before, costs nothing.
/// </summary>
public partial class DataEngine
{
    private const string Unfought = "unfoughtAttack";

    /// <summary>The server fights one battle at a time for a player, and would never hear of another attack.</summary>
    public virtual bool isAttackUnderWay() => attackTargets.Count > 0 || attacking || r.isQueued(nameof(r.normalBattle));

    /// <summary>Gives the price back. When the city opens, all battles that the server has fought are known.</summary>
    public virtual void returnAttackPrice()
    {
        if (player[Unfought] is not { } paid) return;
        attackIsFought();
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
            default:
                player["arena"].SetField("attackTimes", Math.Max(1, player.Long("arena", "attackTimes") - 1));
                if (paid.Text("type") == "timeSand") earn("timeSand", price);
                else incGem(price);
                sync.setArenaData();
                break;
        }
        syncLocalDB();
    }

    /// <summary>Notes what is paid, to be stored together with the payment.</summary>
    private void noteAttackPrice(string type, long price, long until = 0) =>
        player.SetField(Unfought, XSONObject.obj.With(("type", type), ("price", price), ("until", until)));

    private void attackIsFought() => player.RemoveField(Unfought);
}
