using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The full report of one of the player's attacks: the result, the loot, and what the battle cost both sides.</summary>
public class CtlAttackReportUI : AttackReport
{
    [Scene] public Text attackReportTitle, lootItemTitle, unitLostTitle, unitLostTitle2, toInventoryTitle, honorLimit, missedStar, lootNothing;
    [Scene("lootList")] public List<CtlAttackReportLootItem> lootItemList;
    [Scene] public SceneObject broArmy, broArmy2;

    /// <summary>Whether the report was opened from the city, not from the mail.</summary>
    public bool alone;

    private Routine stars;

    public override void OnDisabled() => alone = false;

    public virtual void close()
    {
        if (!alone) Object.Active = false;
        else
        {
            u.unsetPopupUI();
            i.seekTranslator();
        }
    }

    public override void OnEnabled()
    {
        // Says that better barracks would let the player win more honor, unless he already has the best.
        honorLimit.Value = i.d.db.Int("buildings", "barrackLv") < DataEngine.LastBarrack ? i.lng.getText("HonorLimitBy") : "";
        manualUpdate();
        // The player has found his report, so the guide stops pointing to it and explains what to do with the scrolls in it.
        u.ctlNoticeUI?.finishNotice("n28");
        u.ctlNoticeUI?.finishNotice("n29");
        if (Object.Active && !lootNothing.Object.Active) u.ctlNoticeUI?.startNotice("n30");
    }

    public virtual void manualUpdate()
    {
        if (i.getAttackReportByURID(u.ctlMessageUI.activeAttackURID) is not { } report)
        {
            Object.Active = false;
            return;
        }
        ShowResult(report);
        ShowLoot(report, " + ");
        missedStar.Value = u.getMissedStarText(report);
        unitLostTitle.Value = report.Text("attackerName");
        unitLostTitle2.Value = report.Text("defenderName");
        // In the campaign, the defender is named after a historical battle, and that name is translated.
        unitLostTitle2.Instead = report.Text("defenderPlayerInfo", "battleID") is { Length: > 0 } battle ? i.lng.getText(battle + "Name") : null;
        ShowLootItems(report);
        // Each of these rows hides itself again if its side had borrowed no soldiers.
        broArmy.Active = broArmy2.Active = true;
        stars?.Stop();
        stars = Run(LandStars(Math.Min(3, report.Int("stars"))));
    }

    private IEnumerator LandStars(int count)
    {
        var all = battleStarArray[count].Child("landing" + count).Children;
        foreach (var star in all) star.Active = false;
        yield return Wait.Seconds(0.25);
        foreach (var star in all.Take(count))
        {
            if (!Object.ActiveInScene) yield break;
            star.Active = true;
            star.Get<Animator>().Play("Won");
            Stage.Sound.PlayOnce("star");
            yield return Wait.Seconds(0.4);
        }
        if (count > 0 && Object.ActiveInScene) Stage.Sound.PlayOnce("success");
    }

    private void ShowLootItems(XSONObject report)
    {
        var at = 0;
        Fill("scroll", report.At("lootScrolls"));
        Fill("item", report.At("lootItems"));
        lootNothing.Object.Active = at == 0;
        lootNothing.Value = i.lng.getText(i.getBattleKind(report.Text("mode")).hasLoot ? "NoLootItems" : "NoLootAtAll") + (report.Int("stars") < 1 ? "\n" + u.getDefeatAdvice() : "");
        for (; at < lootItemList.Count; at++) lootItemList[at].Object.Active = false;

        void Fill(string type, XSONObject ids)
        {
            foreach (var same in ids?.list.GroupBy(static id => id.str) ?? [])
            {
                if (at == lootItemList.Count) return;
                var cell = lootItemList[at++];
                (cell.itemType, cell.itemIndex, cell.itemCount) = (type, same.Key, same.Count());
                cell.Object.Active = true;
                cell.UpdateUI();
            }
        }
    }
}

/// <summary>A kind of scroll or item that was won, and how many of them.</summary>
public class CtlAttackReportLootItem : GameBehaviour
{
    public string itemType = "", itemIndex = "";
    public int itemLv = 1, itemCount = 1;

    [Scene] public Image itemIcon;
    [Scene] public Text itemName;
    [Scene] public SceneObject starContainer;
    [Scene] public SceneObject[] stars;

    public virtual void UpdateUI()
    {
        itemIcon.Sprite = u.getInventoryItemSprite(itemType, itemIndex);
        itemName.Value = u.getInventoryItemName(itemType, itemIndex);
        itemName.Instead = (itemCount > 1 ? itemCount + " × " : "") + i.lng.getText(itemIndex + "Name");
        updateStars();
    }

    public virtual void updateStars()
    {
        starContainer.Active = itemType is "scroll" or "compoundScroll";
        stars.Show(itemLv);
    }
}
