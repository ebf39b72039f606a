using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What every view of a battle's report shows, whether it is a row in the list of reports or a screen of its own.</summary>
public abstract class BattleReport : GameBehaviour
{
    [Scene] public SceneObject honorObj;
    [Scene("honorNr")] public Text honorNrText;
    [Scene("msgContent")] public Text msgContentText;
    [Scene] public ResourceCell rewardMoney, rewardMaterial, rewardCivRes;

    protected void ShowHonor(XSONObject report, string change)
    {
        honorObj.Active = report.HasField(change);
        if (report.Long(change) is var honor && honorObj.Active) honorNrText.Value = honor >= 0 ? "+" + honor : honor.ToString();
    }
}

/// <summary>An attack by the player: stars for what was destroyed, and everything that was won.</summary>
public abstract class AttackReport : BattleReport
{
    /// <summary>One picture for each number of stars.</summary>
    [Scene] public SceneObject[] battleStarArray;

    [Scene] public ResourceCell rewardTimeSand, rewardGem;

    public virtual void activeStarIndex(int index)
    {
        for (var at = 0; at < battleStarArray.Length; at++) battleStarArray[at].Active = at == index;
    }

    protected void ShowResult(XSONObject report)
    {
        activeStarIndex(report.Int("stars"));
        ShowHonor(report, "attackerHonorInc");
        var name = report.At("defenderPlayerInfo", "battleID") is { } battle ? battle.str : report.Text("defenderName");
        // Only loot from spies waits until the stores have room. Loot from a battle must fit at once: the rest is gone, as the message after the battle says.
        string[] waiting = [.. report.At("noRoom")?.list.Select(static resource => resource.str).Where(resource => u.spyHouse?.keeps(resource) == true) ?? []];
        msgContentText.Value = u.getAttackReportMsg(report.Text("mode"), report.Int("stars"), name) + (waiting.Length > 0 ? "\n" + u.getNoRoomText(waiting, "SpyLootWaits") : "");
    }

    /// <param name="plus">The text between the loot and the bonus that the player's honor brings.</param>
    protected void ShowLoot(XSONObject report, string plus)
    {
        Raised(rewardMoney, "oppLootMoney");
        Raised(rewardMaterial, "oppLootMaterial");
        rewardCivRes.Show(report.Long("oppLootCivRes"));
        rewardTimeSand.Show(report.Long("oppLootTimeSand"));
        rewardGem.Show(report.Long("oppLootGem"));

        void Raised(ResourceCell cell, string name)
        {
            var (loot, whole) = (report.Long(name), report.Long(name + "WithReward"));
            cell.Show(whole != 0, u.getNumberText(loot) + plus + u.getGreenText(u.getNumberText(whole - loot)));
            cell.number.Instead = whole == loot ? u.getNumberText(loot) : null;
        }
    }
}

/// <summary>An attack on the player: won or lost, and what was taken.</summary>
public abstract class DefenseReport : BattleReport
{
    [Scene("result")] public Text resultText;

    /// <summary>Whether the attacker has taken anything, even if he was beaten.</summary>
    protected bool HasLost => rewardMoney.Object.Active || rewardMaterial.Object.Active || rewardCivRes.Object.Active;

    protected void ShowResult(XSONObject report, bool won)
    {
        resultText.Value = won ? u.getGreenText(i.lng.getText("WIN")) : u.getRedText(i.lng.getText("LOST"));
        ShowHonor(report, "defenderHonorInc");
        msgContentText.Value = u.getDefenseReportMsg(report.Text("mode"), report.Int("stars"), report.Text("attackerName"));
        Taken(rewardMoney, "oppLootMoney");
        Taken(rewardMaterial, "oppLootMaterial");
        Taken(rewardCivRes, "oppLootCivRes");

        void Taken(ResourceCell cell, string name) => cell.Show(report.Long(name) != 0, "-" + u.getNumberText(report.Long(name)));
    }
}
