using System.Globalization;

namespace Quorvel.Client;

/// <summary>Battles without searching for an opponent first, for developers who balance the game. No screen of the game shows this button.</summary>
public class BtnBattleTest : GameBehaviour
{
    private const int Battles = 4;

    public string targetUUID = "";

    public virtual void testTargetAttack() => i.r.getTargetMatch(Row.Of(("targetUUID", targetUUID), ("urid", "test"), ("isRevenge", true)));

    /// <summary>Has the player's army fight a copy of itself a few times, and logs how much it loses on average.</summary>
    public virtual void testSelfAttack()
    {
        var (lost, value) = (0, 0);
        for (var battle = 0; battle < Battles; battle++)
        {
            // A battle changes the defender's record, so the player fights a copy of his own record.
            var like = XSONObject.obj;
            foreach (var name in new[] { "playerInfo", "units", "strategies", "buff", "battles" }) like.AddField(name, i.d.db[name].ToBSONObject().ToXSONObject());
            i.playerMatchList.SetField(i.d.uuid, like);
            i.f.initNormalPVP(i.d.db, like, "normal", i.d.uuid, false);
            i.f.toBattle();
            var report = i.f.normalBattleFinale();
            lost += report.Int("attackerLostPercentage");
            value = report.Int("attackerTotalValue");
            i.d.db["battles"].SetField("attackReports", XSONObject.arr);
        }
        xDebug.LogError(string.Create(CultureInfo.InvariantCulture, $"平均损失率 {lost / 100f / Battles} 总计战斗次数 {Battles} totalValue {value}"));
    }
}
