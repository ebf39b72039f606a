/*
 * Prepares game states for tests and looks by letting the game's own battle code fight and then
 * editing the results. The methods change the given game in place, and each larger scene starts by
 * building the smaller one again, which resets soldiers, opponents and the selected battle.
 * Opponents are altered copies of the player's records, stored under the id "rival", or "ai" for
 * campaigns. Star counts are set by hand after the fight, so a scene shows the same outcome
 * whatever the random numbers were.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>
/// Fills a newcomer's game with everything that battle screens show. <see cref="RunBattle"/> includes <see cref="FightBattles"/>, which includes
/// <see cref="MeetOpponents"/>, which includes <see cref="GatherArmy"/>.
/// </summary>
internal static class BattleScenes
{
    public static void GatherArmy(this DataEngine game)
    {
        // Soldiers and levels come first, so that the updates below work with the new values.
        game.d.db.Arm(8, 160);
        game.d.db["buildings"].SetField("barrackLv", 8);
        game.d.db["playerInfo"].SetField("maxPopulation", 400);
        game.updateUnitPrice();
        game.updateUnitTrainTime();
        game.updateCurrentPopulation();
        game.buildScrollItemCacheThread();
    }

    /// <summary>Adds an opponent for every kind of battle and shows the one for normal battles.</summary>
    public static void MeetOpponents(this DataEngine game)
    {
        game.GatherArmy();
        // The opponents stay valid for one hour of game time.
        var until = game.d.serverTime + 3_600_000;
        game.playerMatchList = XSONObject.obj.With(("validUntil", until), ("rival", Rival(game)));
        game.targetPlayer = Rival(game).With(("targetUUID", "rival"), ("validUntil", until));
        game.arenaMatchData = XSONObject.obj.With(("arenaRank", 7), ("arenaSize", 90), ("matchData", XSONObject.obj.With(("rival", Rival(game)))), ("validUntil", until));
        // A clone, so that a test can change the opponent in a war without changing the one from
        // the search.
        game.broMatchList = game.playerMatchList.deepClone();
        game.generateAIPlayer();
        game.Offer("normal");
    }

    /// <summary>
    /// Selects an opponent that MeetOpponents has made. Mode and id must be set before the refresh,
    /// which fills the screen from them.
    /// </summary>
    public static void Offer(this DataEngine game, string mode)
    {
        if (mode == "arena") game.arenaMatchData["matchData"]["rival"].SetField("arenaRank", 4);
        (game.u.ctlBattleUI.mode, game.u.ctlBattleUI.oppID) = (mode, mode == "campaign" ? "ai" : "rival");
        game.u.ctlBattleUI.refreshOppInfo();
    }

    /// <summary>
    /// Adds the reports of a victory, a defeat and a campaign battle. The first two also appear with the sides swapped, as attacks on the player.
    /// </summary>
    public static void FightBattles(this DataEngine game)
    {
        game.MeetOpponents();
        // The order matters: callers pick the victory as 0, the defeat as 1 and the campaign
        // battle as 2.
        Report(game, "normal", "rival", 3);
        Report(game, "normal", "rival", 0);
        Report(game, "campaign", "ai", 2);
        var battles = game.d.db["battles"];
        var attacks = battles["attackReports"];
        foreach (var report in attacks.list.ToList().Take(2)) battles["defenseReports"].Add(Reversed(report));
        // Added after the reports were copied, so the attack shows these bonuses but its swapped
        // counterpart does not.
        attacks[0].With(("attackerBuffList", new XSONObject("""{"lightInfantryAtkBuff":130,"lightInfantryHealthBuff":100,"cavalryAtkBuff":30}""")));
        // One id serves for both, because a swapped report keeps the id of the attack it was
        // copied from.
        game.u.ctlMessageUI.activeAttackURID = game.u.ctlMessageUI.activeDefenseURID = attacks[0].Text("urid");
    }

    /// <summary>Makes one of the reported battles look as if it were under way, with the given part of it already over.</summary>
    public static XSONObject RunBattle(this DataEngine game, float part, int report)
    {
        game.FightBattles();
        var (length, now) = (10_000, game.d.serverTime);
        // With half of the battle over, 5,000 of the 10,000 milliseconds remain. With a part of 0,
        // the battle starts right now.
        var until = now + (long)((1 - part) * length);
        game.d.db["battles"].Set(("matchBattling", true), ("matchBattlingTime", length), ("matchBattlingUntil", until));
        var running = game.getAttackReportByIndex(report);
        // Undoes what Report has set. The report becomes valid at the very moment the battle ends,
        // which links the two.
        running.Set(("handled", false), ("validTimestamp", until));
        return running;
    }

    /// <summary>
    /// Adds one message of each of three types. The rewards of the first are texts with separators,
    /// those of the others are numbers.
    /// </summary>
    public static void ReceiveMail(this DataEngine game)
    {
        var messages = game.d.db["interact"]["messages"];
        messages.Add(new XSONObject("""{"umid":"1","msgType":"BroMission","rank":"3","moneyRewards":"20,000","materialRewards":"15,000"}"""));
        messages.Add(new XSONObject("""{"umid":"2","msgType":"InvitePlayer","friend":"Konstantin","rewardClaimed":false,"rewards":{"money":20000,"material":15000,"timeSand":500,"gem":30,"chest":2}}"""));
        messages.Add(new XSONObject("""
            {"umid":"3","msgType":"CityRankRewards","ucid":"52abcab2-0336-4621-95fc-de57144c3fbe","fallen":0,"soldiersFallen":1234,"rewardClaimed":false,"rewards":{"money":20000,"material":15000,"timeSand":500,"chest":2},
             "garrison":{"lightInfantry":{"own":2111},"heavyInfantry":{"own":2111},"cavalry":{"own":703},"longRange":{"own":1055},"airForce":{"own":420},"navy":{"own":54} } }
            """));
        // Dates the whole mailbox 12 minutes back, including messages that were there before.
        foreach (var message in messages.list) message.SetField("timeStamp", game.d.serverTime - 720_000);
    }

    /// <summary>
    /// Gives a player soldiers of all types that the given level of the barracks unlocks, or of only one type. Together, they take up the given number
    /// of places in his camps.
    /// </summary>
    public static XSONObject Arm(this XSONObject player, int barrackLevel, double places, string only = null)
    {
        foreach (var (type, unit) in GameTables.Soldiers(barrackLevel, places))
        {
            var soldiers = player["units"][type];
            // Without a chosen type, the table's mixed army is used. Otherwise the chosen type
            // gets all places and the others none: 1,000 places hold 333 soldiers that take up 3
            // each, as the fraction is dropped. Phase, attack and health are set in either case.
            soldiers.SetField("own", only is null ? unit.Own : only == type ? (long)(places / GameTables.Population(type)) : 0);
            soldiers.SetField("unitPhase", unit.Phase);
            soldiers.SetField("atk", unit.Atk);
            soldiers.SetField("health", unit.Health);
        }
        return player;
    }

    private static XSONObject Rival(DataEngine game)
    {
        var record = XSONObject.obj;
        // Copying the player's records gives the opponent every field that the screens and the
        // battle code read from them. What should differ is overwritten below.
        foreach (var name in new[] { "playerInfo", "units", "strategies", "buff", "battles" }) record.AddField(name, Copy(game.d.db[name]));
        // The name must stay too long for the main display, because a test expects it to appear in
        // full as a tip.
        record.Arm(8, 120)["playerInfo"].SetField("username", "Maximilian von Rotenburg");
        record["playerInfo"].SetField("nation", "DE");
        foreach (var resource in new[] { "money", "material" }) record["playerInfo"][resource].SetField("curPoints", 184_000);
        record.AddField("brotherhood", new XSONObject("""{"brotherhoodName":"Knights of the Eastern Gate","brotherhoodIcon":"bro7"}"""));
        record["battles"].SetField("gloryMedals", 140);
        return record;
    }

    /// <summary>
    /// Fights a real battle, so units and losses in the report come from the battle code. Only
    /// stars, loot and the handled mark are replaced afterwards, which means that the stars need
    /// not match the losses.
    /// </summary>
    private static void Report(DataEngine game, string mode, string id, int stars)
    {
        var battles = game.d.db["battles"];
        if (mode == "campaign") game.f.initNormalPVE(game.d.db, game.aiOpp, mode, id);
        else game.f.initNormalPVP(game.d.db, game.playerMatchList[id], mode, id, false);
        game.f.toBattle();
        var report = game.f.generateBattleFinale(0, stars == 3);
        report.SetField("stars", stars);
        report.SetField("handled", true);
        report.SetField("lootScrolls", game.getScroll("campaign", stars));
        report.SetField("lootItems", game.getItem("campaign", stars));
        // The battle is over for the game, too. RunBattle turns this on again for the one it
        // shows.
        battles.SetField("matchBattling", false);
    }

    /// <summary>
    /// Swaps the names and sets the defender's honor: he gains 4 if the attacker won no star and
    /// loses 11 otherwise. Losses and units stay as they are, since attacker and defender keep
    /// their roles.
    /// </summary>
    private static XSONObject Reversed(XSONObject report)
    {
        var defense = Copy(report);
        defense.Set(("attackerName", report.Text("defenderName")), ("defenderName", report.Text("attackerName")), ("defenderHonorInc", report.Int("stars") < 1 ? 4 : -11));
        return defense;
    }

    private static XSONObject Copy(XSONObject record)
    {
        var copy = record.deepClone();
        // The copy is put elsewhere in the game's state, so it must not keep the path of its
        // source.
        copy.path = null;
        return copy;
    }
}
