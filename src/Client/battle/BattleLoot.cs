namespace Quorvel.Client;

/// <summary>
/// The loot of a battle for a given number of stars: a share of what the opponent has, or a share of given amounts.
/// </summary>
public sealed class BattleLoot
{
    private readonly DataEngine i;
    private readonly XSONObject stage;
    private readonly float moneyReduce, materialReduce, stars;
    private readonly int moneyMax, materialMax, reward;

    internal BattleLoot(DataEngine i, int star)
    {
        this.i = i;
        (moneyReduce, materialReduce) = (i.getMoneyReduce(), i.getMaterialReduce());
        stars = star switch { 0 => 0.1f, 1 => 0.33f, 2 => 0.67f, 3 => 1, _ => 0 };

        // The less an army is worth, the less loot it can win.
        var settings = i.d.db["gameSettings"]["pvpControl"];
        Risked = RiskedBy(i.getCurrentUnitTotalValue());
        var luck = settings.Int("randomRevenueMax") / 100f;
        moneyMax = most();
        materialMax = most();
        if (i.allowDebug) xDebug.Log($"{Risked} {moneyMax} {materialMax}");

        stage = i.d.db["gameSettings"]["honorControl"][i.getHonorStageNr()];
        reward = stage.Int("reward");

        int most()
        {
            var basis = i.random.NextDouble() > 0.8f ? (float)(luck * i.random.NextDouble() + 0.9f) : 0.9f;
            return Round.ToInt(Risked * (basis + i.random.NextDouble() * 0.3f));
        }
    }

    /// <summary>No loot at all, not even the bonus that the player's honor brings.</summary>
    public static XSONObject None => tell(0, "", 0, 0, "", 0, 0, "", 0, 0);

    /// <summary>The loot that makes up for the risk to the player's army: a multiple of what the army is expected to lose.</summary>
    public float Risked { get; }

    /// <summary>The loot that makes up for the risk to an army of the given value.</summary>
    public float RiskedBy(int army) =>
        (float)army * (i.d.db.Int("gameSettings", "pvpControl", "assumeLost") / 100f) * (i.d.db.Int("gameSettings", "pvpControl", "rawRevenueMax") / 100f);

    /// <summary>The loot of a battle in which three stars bring the given amounts.</summary>
    public XSONObject Of(float money, float material, float civ)
    {
        var (gold, goods, knowledge) = (Round.ToInt(moneyReduce * (stars * money)), Round.ToInt(materialReduce * (stars * material)), Round.ToInt(stars * civ));
        return tell(gold, shown(gold) + bonus(), 0, goods, shown(goods) + bonus(), 0, knowledge, shown(knowledge), 0, reward);
    }

    /// <summary>The loot from a player: a share of everything that he has and doesn't protect.</summary>
    /// <param name="nationWar">Whether the players' nations are at war. More can then be taken, and the amounts are shown in red.</param>
    /// <param name="revenge">Whether this is revenge. The opponent's record then contains the share that can be taken, not the share that is protected.</param>
    public XSONObject From(XSONObject opponent, bool nationWar = false, bool revenge = false)
    {
        var info = opponent["playerInfo"];
        var level = Math.Max(1, info.Int("palaceLv"));
        var rob = (nationWar ? i.d.db.Int("gameSettings", "worldWarSettings", "nationWarBonus" + level) / 100f : 0)
            + i.d.db.Int("gameSettings", "resRobPercent", "th" + level) / 100f;
        var civRob = i.d.db.Int("gameSettings", "civRobPercent", "th" + level) / 100f;
        var (money, material, civ) = (info.Int("money", "curPoints"), info.Int("material", "curPoints"), info.Int("civilizationRes", "curPoints"));
        float limit = stage.Int("limit");
        var gold = Math.Min(Round.ToInt(Math.Min(moneyReduce * (stars * (rob * (money * open("moneyLootReduce")))), limit)), moneyMax);
        var goods = Math.Min(Round.ToInt(Math.Min(materialReduce * (stars * (rob * (material * open("materialLootReduce")))), limit)), materialMax);
        var knowledge = Round.ToInt(stars * (civRob * (civ * open("civResLootReduce"))));
        return tell(gold, shown(gold, nationWar) + bonus(), percent(gold, money), goods, shown(goods, nationWar) + bonus(), percent(goods, material),
            knowledge, shown(knowledge, nationWar), percent(knowledge, civ), reward);

        // The share that the opponent doesn't protect: at least a tenth.
        float open(string name) => info.At(name) is not { } reduce ? 1 : Math.Max(0.1f, revenge ? reduce.Int() / 100f : 1 - reduce.Int() / 100f);
        static int percent(int part, int whole) => whole == 0 ? 0 : Round.ToInt((float)part / whole * 100);
    }

    // The server has no screens and needs no texts.
    private string shown(int amount, bool red = false) => i.u is null ? "" : red ? i.u.getRedText(i.u.getNumberText(amount)) : i.u.getNumberText(amount);
    private string bonus() => i.u is null ? "" : " + <color=#27A127>" + i.u.getNumberText(reward) + "</color>";

    private static XSONObject tell(int money, string moneyText, int moneyPercent, int material, string materialText, int materialPercent, int civ, string civText, int civPercent, int reward) =>
        XSONObject.obj.With(
            ("oppLootMoney", money), ("oppLootMoneyText", moneyText), ("moneyLootReduce", moneyPercent), ("oppLootMaterial", material),
            ("oppLootMaterialText", materialText), ("materialLootReduce", materialPercent), ("oppLootCivRes", civ), ("oppLootCivResText", civText),
            ("civResLootReduce", civPercent), ("resHonorReward", reward));
}
