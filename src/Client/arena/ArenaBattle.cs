/*
 * Defines how an arena attack differs from other battles: what it costs, where its opponents come
 * from and what its reply changes. Opponents are looked up in arenaMatchData, the offer that the
 * last search or victory brought. Paying puts the match screen into a wait, and takeReply ends it.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A battle for the opponent's place in the arena: neither loot nor honor is at stake.</summary>
public sealed class ArenaBattle : BattleKind
{
    public override XSONObject offer => i.arenaMatchData;
    public override bool hasLoot => false;
    public override bool hasHonor => false;
    public override BattleLook look { get; } = new("Arena") { Opponent = OpponentLook.Player, Price = BattlePrice.Own, FreeNotice = true, Council = true };
    public override SceneObject home => u.arenaUI;
    public override string attackLine => "ArenaAtk";
    public override string defenseLine => "ArenaDefense";

    public override XSONObject getOpponent(string id) => offer.At("matchData", id);

    public override void showPrice(Image icon, Text number, Image check, SceneObject button) => u.showArenaAttackCost(icon, number, check, button);

    public override void pay()
    {
        i.decArenaAttackCost();
        // Clearing dataReceieved drops any earlier signal, so that the wait isn't ended by
        // opponents who came before this attack.
        if (u.ctlArenaMatchUI is { } waiting) (waiting.pullingData, waiting.dataReceieved) = (true, false);
    }

    public override void attack(string id) => send(id);

    public override void countAttack()
    {
        i.incDailyTaskNumber("task5", 1);
        i.getRandomRewards("arena");
        i.updateQuests();
    }

    /// <summary>After a victory, the reply also holds new opponents.</summary>
    public override void takeReply(XSONObject report, BSONObject reply)
    {
        // With a star, the new opponents raise dataReceieved, and the screen ends its wait when it
        // has shown them. Without one nothing new comes, so the wait must end here.
        if (report.Int("stars") >= 1) i.takeArenaOpponents(reply);
        else u.ctlArenaMatchUI?.pullingData = false;
    }

    public override string tellVictory(XSONObject report) =>
        offer is null ? base.tellVictory(report) : i.lng.getText("ArenaPlaceWon").Replace("[1]", DataEngine.grouped(offer.Long("arenaRank")));
}
