/*
 * Takes stamina for an attack on an opponent from the match list, starts the battle and books its
 * result. An attack is either fought on the device or sent as a request, and then the opponent
 * leaves the list. Both the device path and countAttack end in countBattle, which updates quests
 * and gives random rewards. Progress is kept in the player's record and the battle data, not in
 * this object.
 */
namespace Quorvel.Client;

/// <summary>A battle against a random opponent whom the search has found.</summary>
public sealed class NormalBattle : BattleKind
{
    public override XSONObject offer => i.playerMatchList;
    public override bool hurts => true;
    public override bool robs => true;
    public override int moreFinds => i.getDoubledFinds();
    public override BattleLook look { get; } = new("MatchBattle") { Opponent = OpponentLook.Player, Price = BattlePrice.Stamina, Search = true, HonorLimit = true, Council = true };
    public override string attackLine => "NormalAtk";
    public override string defenseLine => "NormalDefense";

    /// <summary>A newcomer's first battle is fought on his device, so it takes no time.</summary>
    public override bool endsAtOnce => i.d.db.Int("battles", "battleCount") == 0;

    /// <summary>
    /// The price is also noted in the player's record, so returnAttackPrice can give it back later.
    /// </summary>
    public override void pay() => i.decAttackStamina();

    public override void attack(string id)
    {
        i.uploadSample();
        if (endsAtOnce)
        {
            i.fightFirstBattle(id);
            i.incDailyTaskNumber("task3", 1);
            countBattle();
        }
        else send(id);
        // The entry goes last because address and getLoot look the opponent up in it by id.
        offer.RemoveField(id);
        i.unlockUnusedPlayers();
    }

    public override void countAttack()
    {
        i.d.db["battles"]["battleCount"].IncNumber(1);
        i.incDailyTaskNumber("task3", 1);
        countBattle();
    }

    private void countBattle()
    {
        i.miss?.battle("pvp");
        player["matchBattleCount"].IncNumber(1);
        i.updateQuests();
        i.getRandomRewards("match");
    }

    public override bool search(string id)
    {
        i.decMatchTS();
        i.getPlayerMatch(id);
        return true;
    }

    public override void leave() => i.unlockUnusedPlayers();

    /// <summary>
    /// Zero stars end the streak: after four wins, a defeat leaves 0, while a one-star victory
    /// leaves 5.
    /// </summary>
    public override void count(int stars)
    {
        i.addChest("matchChest");
        i.addChest("specialChest");
        if (i.allowDebug) xDebug.Log(stars < 1 ? "战斗失败 连胜场次终结" : "增加匹配连胜场次");
        if (stars < 1) player["vip"].SetField("matchWinStreak", 0);
        else
        {
            player["vip"]["matchWinStreak"].IncNumber(1);
            i.getVIPSteakBonus();
        }
        i.addRateBattleResult(stars);
    }

    public override XSONObject getLoot(BattleLoot loot, string id)
    {
        if (offer.At(id) is { } found) return loot.From(found, isNationWar(id));
        xDebug.LogError(" id " + id + " 不存在");
        return null;
    }

    public override void addRevenge(XSONObject report, XSONObject defender) => report.With(("canRevenge", true), ("broRevengeRequested", false));

    /// <summary>
    /// For a computer opponent, the request carries its whole entry from the list.
    /// </summary>
    protected override BSONObject address(string id) => !DataEngine.isComputer(id) ? base.address(id)
        : Row.Of(("mode", mode), ("bazinga", true), ("defenderRaw", offer[id].ToBSONObject()), ("attackerID", i.d.uuid), ("defenderID", id));

    /// <summary>
    /// False without a war status, or if it has no field for the opponent's nation.
    /// </summary>
    protected override bool isNationWar(string id) => i.nationWarStatus is { } wars && wars.HasField(offer.Text(id, "playerInfo", "nation"));
}
