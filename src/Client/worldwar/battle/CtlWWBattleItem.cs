using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A player who fights for the city, with his place and his kill points. He is rewarded for the points when the time for attacks is over.</summary>
public class CtlWWBattleItem : CityRow
{
    /// <summary>The fighter's place, from 1.</summary>
    public int rankIndex;

    public string attackerID = "";

    public XSONObject attacker, attackerInfo;

    public int warScore;

    /// <summary>How much of each resource a kill point is worth.</summary>
    public float moneyValueRatio, materialValueRatio, tsValueRatio, civResValueRatio;

    /// <summary>
    /// How much money the fighter must win for each box (he gets at least one), and the most money, material and time sand that he can win. All
    /// of these depend on the level of his palace.
    /// </summary>
    public int boxBaseValue, maxMoney, maxMaterial, maxTS;

    [Scene] public Panel row;
    [Scene] public Text Rank, PlayerName, BroName, Points;
    [Scene] public Image medal;
    [Scene] public Image Nation, BroIcon;
    [Scene] public SceneObject moneyPanel, materialPanel, tsPanel, civResPanel, boxPanel;
    [Scene] public Text moneyNr, materialNr, tsNr, civResNr, boxNr;

    private bool isOwn => attackerID == i.getUUID();

    public override void OnEnabled()
    {
        // A city that has closed no longer has a record of its fighters.
        attacker = i.cityXSON.At(ucid, "battleScore", attackerID) ?? attacker;
        (attackerInfo, warScore) = (attacker.At("data"), (int)Math.Min(int.MaxValue, attacker.Long("score")));
        base.OnEnabled();
    }

    public override void updateUI()
    {
        row.ShowReady(isOwn);
        medal.ShowPlace(Rank, rankIndex);
        tellWho(attackerInfo, Nation, PlayerName, BroIcon, BroName);
        Points.Value = u.getNumberText(warScore);

        readRules();
        var money = worth(moneyValueRatio, maxMoney);
        show(moneyPanel, moneyNr, moneyValueRatio, money);
        show(materialPanel, materialNr, materialValueRatio, worth(materialValueRatio, maxMaterial));
        show(tsPanel, tsNr, tsValueRatio, worth(tsValueRatio, maxTS));
        show(civResPanel, civResNr, civResValueRatio, worth(civResValueRatio, long.MaxValue));
        var boxes = u.getNumberText(Math.Max(1, boxBaseValue == 0 ? 0 : Round.ToLong((float)money / boxBaseValue)));
        (boxNr.Value, boxNr.Instead) = isOwn ? (boxes, null) : ("- -", boxes);
    }

    private void readRules()
    {
        var rules = i.d.db.At("gameSettings", "worldWarSettings");
        var palace = "th" + Math.Max(1, attackerInfo.Int("palaceLv"));
        (moneyValueRatio, materialValueRatio, tsValueRatio, civResValueRatio) = (share("moneyValueRatio"), share("materialValueRatio"), share("tsValueRatio"), share("civResValueRatio"));
        (boxBaseValue, maxMoney, maxTS) = (rules.Int(palace + "BoxValue"), rules.Int(palace + "MaxValue"), rules.Int(palace + "MaxTS"));
        maxMaterial = maxMoney;

        float share(string ratio) => rules.Int(ratio) / 100f;
    }

    private long worth(float ratio, long most) => Math.Min(most, Round.ToLong(warScore * ratio));

    private void show(SceneObject panel, Text number, float ratio, long amount)
    {
        panel.Active = ratio != 0;
        number.Value = u.getNumberText(amount);
    }
}
