using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>Gives a newcomer's real game what its battle screens show: an army, opponents, reports and mail.</summary>
internal static class BattleScenes
{
    public static void Furnish(this TestClient client)
    {
        var (game, db) = (client.Game, client.Game.d.db);
        db.Arm(8, 160);
        db["buildings"].SetField("barrackLv", 8);
        db["playerInfo"].SetField("maxPopulation", 400);
        game.updateUnitPrice();
        game.updateUnitTrainTime();
        game.updateCurrentPopulation();
        game.buildScrollItemCacheThread();

        game.playerMatchList = XSONObject.obj;
        game.playerMatchList.AddField("validUntil", game.d.serverTime + 3_600_000);
        game.playerMatchList.AddField("rival", Rival(client));
        game.targetPlayer = Rival(client);
        game.targetPlayer.AddField("targetUUID", "rival");
        game.targetPlayer.AddField("validUntil", game.d.serverTime + 3_600_000);
        game.arenaMatchData = new XSONObject("""{"arenaRank":7,"arenaSize":90,"matchData":{}}""");
        game.arenaMatchData.AddField("validUntil", game.d.serverTime + 3_600_000);
        game.arenaMatchData["matchData"].AddField("rival", Rival(client));
        game.broMatchList = game.playerMatchList.deepClone();
        game.generateAIPlayer();
        (client.UI.ctlBattleUI.mode, client.UI.ctlBattleUI.oppID) = ("normal", "rival");
        client.UI.ctlBattleUI.refreshOppInfo();
        game.pvpRewards = game.getScrollItems();
        client.UI.ctlRewardUI.rewardSourece = "PVP";

        Report(client, "normal", "rival", 3);
        Report(client, "normal", "rival", 0);
        Report(client, "campaign", "ai", 2);
        var attacks = db["battles"]["attackReports"];
        client.UI.ctlMessageUI.activeAttackURID = attacks[0].Text("urid");
        foreach (var report in attacks.list.ToList().Take(2)) db["battles"]["defenseReports"].Add(Reversed(report));
        client.UI.ctlMessageUI.activeDefenseURID = attacks[0].Text("urid");
        db["interact"]["messages"].Add(new XSONObject("""{"umid":"1","msgType":"BroMission","timeStamp":0,"rank":"3","moneyRewards":"20,000","materialRewards":"15,000"}"""));
        db["interact"]["messages"].Add(new XSONObject("""{"umid":"2","msgType":"InvitePlayer","timeStamp":0,"rewardClaimed":false,"rewards":{"money":20000,"material":15000,"timeSand":500,"gem":30,"chest":2}}"""));
        foreach (var message in db["interact"]["messages"].list) message.SetField("timeStamp", game.d.serverTime - 720_000);
    }

    /// <summary>Gives a record the soldiers that a barrack level has unlocked.</summary>
    public static XSONObject Arm(this XSONObject player, int barrackLevel, double places, string only = null)
    {
        foreach (var (type, unit) in GameTables.Soldiers(barrackLevel, places))
        {
            var soldiers = player["units"][type];
            soldiers.SetField("own", only is null ? unit.Own : only == type ? (long)(places / GameTables.Population(type)) : 0);
            soldiers.SetField("unitPhase", unit.Phase);
            soldiers.SetField("atk", unit.Atk);
            soldiers.SetField("health", unit.Health);
        }
        return player;
    }

    private static XSONObject Rival(TestClient client)
    {
        var record = XSONObject.obj;
        foreach (var name in new[] { "playerInfo", "units", "strategies", "buff", "battles" }) record.AddField(name, Copy(client.Game.d.db[name]));
        record.Arm(8, 120)["playerInfo"].SetField("username", "Maximilian von Rotenburg");
        record["playerInfo"].SetField("nation", "DE");
        foreach (var resource in new[] { "money", "material" }) record["playerInfo"][resource].SetField("curPoints", 184_000);
        record.AddField("brotherhood", new XSONObject("""{"brotherhoodName":"Knights of the Eastern Gate","brotherhoodIcon":"btnBrotherhood"}"""));
        record["battles"].SetField("gloryMedals", 140);
        return record;
    }

    private static void Report(TestClient client, string mode, string id, int stars)
    {
        var (game, battles) = (client.Game, client.Game.d.db["battles"]);
        if (mode == "campaign") game.f.initNormalPVE(game.d.db, game.aiOpp, mode, id);
        else game.f.initNormalPVP(game.d.db, game.playerMatchList[id], mode, id, false);
        game.f.toBattle();
        var report = game.f.generateBattleFinale(0, stars == 3);
        report.SetField("stars", stars);
        report.SetField("handled", true);
        report.SetField("lootScrolls", game.getScroll("campaign", stars));
        report.SetField("lootItems", game.getItem("campaign", stars));
        battles.SetField("matchBattling", false);
    }

    private static XSONObject Reversed(XSONObject report)
    {
        var defense = Copy(report);
        defense.SetField("attackerName", report.Text("defenderName"));
        defense.SetField("defenderName", report.Text("attackerName"));
        return defense;
    }

    private static XSONObject Copy(XSONObject record)
    {
        var copy = record.deepClone();
        copy.path = null;
        return copy;
    }
}
