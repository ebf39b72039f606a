/*
 * Handles the battle that DataEngine has on offer, with the computer's army in aiOpp. A search
 * draws the battle and fills aiOpp, which the loot, the face and the order then read, so it has to
 * come first. An attack is counted against the day's battles and sent; the server's reply later
 * leads to countAttack and takeReply.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A battle from history, fought against the computer.</summary>
public sealed class CampaignBattle : BattleKind
{
    public override bool isOfferOpen => true;
    public override bool hasHonor => false;
    public override bool isOppTrained => false;
    public override int moreFinds => 3;
    public override float expFactor => i.getConstPercent("AI_EXP_TIMES");
    public override BattleLook look { get; } = new("Campaign") { Opponent = OpponentLook.Campaign, Price = BattlePrice.Free, Search = true };
    public override string attackLine => "CampaignAtk";
    public override SceneObject home => u.battleEntranceUI;

    /// <summary>Always null, because the screen shows the battle's name, not an opponent's name and flag.</summary>
    public override XSONObject getOpponent(string id) => null;

    /// <summary>
    /// getCampaignMatch gives the opponent the ID "ai". For any other ID the null makes
    /// getArmyShare return an even 0.5.
    /// </summary>
    public override XSONObject getOppArmy(string id) => id == "ai" ? i.aiOpp : null;

    public override void attack(string id)
    {
        // Notes the day's counters as the price before raising them, so it must precede the order.
        // Otherwise a refused attack couldn't restore them.
        i.countCampaign();
        send(id);
    }

    public override void countAttack()
    {
        i.incDailyTaskNumber("task4", 1);
        i.miss?.battle("pve");
        player["campaignBattleCount"].IncNumber(1);
        i.updateQuests();
        i.getRandomRewards("campaign");
    }

    public override bool search(string id)
    {
        i.getCampaignMatch();
        return true;
    }

    public override void takeReply(XSONObject report, BSONObject reply) => i.noteCampaignStars(report);

    public override void count(int stars)
    {
        i.addChest("campaignChest");
        i.addChest("specialChest");
    }

    public override XSONObject getLoot(BattleLoot loot, string id)
    {
        // An army worth 4000 at a factor of 1 gives 2310, which is raised to 3000. Three stars
        // then bring 3000, 3000 and 267 before BattleLoot's reductions.
        var worth = Math.Max(3000, i.aiOpp.Int("aiArmyValue") * 0.33f * 1.75f * i.getConstPercent("AI_RES_TIMES"));
        return loot.Of(MathF.Floor(worth), MathF.Floor(worth), MathF.Floor(worth * 0.089f));
    }

    /// <summary>
    /// noteCampaignStars files the stars under this ID.
    /// </summary>
    public override void addPlace(XSONObject report, XSONObject defender) => report.AddField("battleID", defender.Text("playerInfo", "battleID"));
    public override XSONObject getFace(XSONObject defender) => i.aiOpp;
    public override string getDefenderName(string name) => i.lng.getText(name + "Name");

    protected override BSONObject address(string id) => base.address(id).With(("defenderRaw", i.aiOpp.ToBSONObject()));
}
