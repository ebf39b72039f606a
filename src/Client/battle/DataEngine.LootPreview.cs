namespace Quorvel.Client;

/// <summary>What the player would take from an opponent. Screens and reports both ask here, so that they agree.</summary>
public partial class DataEngine
{
    /// <summary>Nothing when the opponent is gone or the kind of battle unknown.</summary>
    public virtual XSONObject getBattleLootInfo(string mode, string id, int star)
    {
        var (moneyReduce, materialReduce) = (getMoneyReduce(), getMaterialReduce());
        var stars = star switch { 0 => 0.1f, 1 => 0.33f, 2 => 0.67f, 3 => 1, _ => 0 };
        var settings = d.db["gameSettings"]["pvpControl"];

        // An army can't win much more than it risks.
        var risked = (float)getCurrentUnitTotalValue() * (settings.Int("assumeLost") / 100f) * (settings.Int("rawRevenueMax") / 100f);
        var luck = settings.Int("randomRevenueMax") / 100f;
        var moneyMax = most();
        var materialMax = most();
        if (allowDebug) xDebug.Log($"{risked} {moneyMax} {materialMax}");

        var stage = d.db["gameSettings"]["honorControl"][getHonorStageNr()];
        var reward = stage.Int("reward");
        switch (mode)
        {
            case "normal":
                if (playerMatchList.At(id) is not { } found)
                {
                    xDebug.LogError(" id " + id + " 不存在");
                    return null;
                }
                return fromPlayer(found, nationWarStatus is not null && nationWarStatus.HasField(found.Text("playerInfo", "nation")));
            case "target":
                return targetPlayer is null ? null : fromPlayer(targetPlayer, false);
            case "campaign":
                var worth = Math.Max(3000, aiOpp.Int("aiArmyValue") * 0.33f * 1.75f * getConstPercent("AI_RES_TIMES"));
                return loot(Round.ToInt(moneyReduce * (stars * MathF.Floor(worth))), Round.ToInt(materialReduce * (stars * MathF.Floor(worth))),
                    Round.ToInt(stars * MathF.Floor(worth * 0.089f)));
            case "broWar":
                var share = (int)(settings.Int("broBattleBonus") / 100f * (double)Round.ToInt(risked));
                return loot(Round.ToInt(moneyReduce * (stars * share)), Round.ToInt(materialReduce * (stars * share)), 0);
            case "arena":
                return preview(0, "", 0, 0, "", 0, 0, "", 0, 0);
            default:
                xDebug.LogError("unknown mode");
                return null;
        }

        int most()
        {
            var basis = random.NextDouble() > 0.8f ? (float)(luck * random.NextDouble() + 0.9f) : 0.9f;
            return Round.ToInt(risked * (basis + random.NextDouble() * 0.3f));
        }

        XSONObject fromPlayer(XSONObject opponent, bool nationWar)
        {
            var info = opponent["playerInfo"];
            var level = Math.Max(1, info.Int("palaceLv"));
            var rob = (nationWar ? d.db.Int("gameSettings", "worldWarSettings", "nationWarBonus" + level) / 100f : 0)
                + d.db.Int("gameSettings", "resRobPercent", "th" + level) / 100f;
            var civRob = d.db.Int("gameSettings", "civRobPercent", "th" + level) / 100f;
            var (money, material, civ) = (info.Int("money", "curPoints"), info.Int("material", "curPoints"), info.Int("civilizationRes", "curPoints"));
            float limit = stage.Int("limit");
            var gold = Math.Min(Round.ToInt(Math.Min(moneyReduce * (stars * (rob * (money * open("moneyLootReduce")))), limit)), moneyMax);
            var goods = Math.Min(Round.ToInt(Math.Min(materialReduce * (stars * (rob * (material * open("materialLootReduce")))), limit)), materialMax);
            var knowledge = Round.ToInt(stars * (civRob * (civ * open("civResLootReduce"))));
            return preview(gold, shown(gold) + bonus(), percent(gold, money), goods, shown(goods) + bonus(), percent(goods, material),
                knowledge, shown(knowledge), percent(knowledge, civ), reward);

            // What the opponent doesn't protect, a tenth at least.
            float open(string name) => info.At(name) is not { } reduce ? 1 : Math.Max(0.1f, 1 - reduce.Int() / 100f);
            string shown(int amount) => u is null ? "" : nationWar ? u.getRedText(u.getNumberText(amount)) : u.getNumberText(amount);
        }

        XSONObject loot(int money, int material, int civ) => preview(money, plain(money) + bonus(), 0, material, plain(material) + bonus(), 0, civ, plain(civ), 0, reward);

        string plain(int amount) => u is null ? "" : u.getNumberText(amount);
        string bonus() => u is null ? "" : " + <color=#27A127>" + u.getNumberText(reward) + "</color>";
        static int percent(int part, int whole) => whole == 0 ? 0 : Round.ToInt((float)part / whole * 100);
    }

    private XSONObject preview(int money, string moneyText, int moneyPercent, int material, string materialText, int materialPercent, int civ, string civText, int civPercent, int reward) =>
        XSONObject.obj.With(
            ("oppLootMoney", money), ("oppLootMoneyText", moneyText), ("moneyLootReduce", moneyPercent), ("oppLootMaterial", material),
            ("oppLootMaterialText", materialText), ("materialLootReduce", materialPercent), ("oppLootCivRes", civ), ("oppLootCivResText", civText),
            ("civResLootReduce", civPercent), ("resHonorReward", reward));
}
