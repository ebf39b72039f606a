using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's spies, and what each level of the intelligence bureau unlocks. Only a city with a spy house has spies.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject trainSpyUI, marchSpyUI;

    /// <summary>The player's spy house; null while he has none.</summary>
    public BlackSuite spyHouse => blackSuiteObj?.Get<BlackSuite>();

    /// <summary>Opens the screen that sends the spies, or says why none can go.</summary>
    public virtual void startSpyMarch()
    {
        if (spyHouse?.canMarch() != true)
        {
            toast(text(spyHouse?.isMarching() == true ? "SpyMarchWait" : "SpyNeedMore"), "red");
            return;
        }
        setPopupUI(marchSpyUI, activeBuildingID);
        unsetPopupButtons(true);
        i.analysisEvent("SpyMarch", "", "", 1);
    }

    /// <summary>Shows what the spies have found: the loot flies out of their house, and the mail button shows that a report has come.</summary>
    public virtual void tellSpyLoot(SceneObject house, SpyLoot loot, string[] noRoom)
    {
        celebrate(text("SpyMarchFinished") + (noRoom.Length > 0 ? "\n" + getNoRoomText(noRoom, "SpyLootWaits") : ""), "btnSpyMarch", "success");
        foreach (var (resource, amount) in loot.Goods)
            if (amount > 0) flyGoods(house, resource);
        ctlNoticeSystem?.tellAttackReport();
    }

    public virtual string getCurrentSpyPopulationDesc() => getNumberText(spyHouse?.getCurrentSpyNumber() ?? 0) + "/" + getNumberText(spyHouse?.getMaxSpyNumber() ?? 0);
    public virtual float getCurrentSpyPopulationPercent() => spyHouse is { } house ? share(house.getCurrentSpyNumber(), house.getMaxSpyNumber()) : 0;

    public virtual string getSpyMarchCountdown() =>
        spyHouse?.getMarchCountdownTime() is > 0 and var left ? text("SpyMarching") + " " + getCountdownDenseText(left) : text("SpyInactive");

    /// <summary>The share of the march that is over, from 0 to 1.</summary>
    public virtual float getSpyMarchPercent() => spyHouse?.getMarchCountdownTime() is > 0 and var left ? 1 - left / (spyHouse.getMarchSeconds() * 1000f) : 1;

    public virtual string getSpySkillNameByLv(string lv) => text("BlackSuiteName" + lv.Replace("lv", ""));
    public virtual string getSpySkillDescByLv(string lv) => text("BlackSuiteDesc" + lv.Replace("lv", ""));

    public virtual Sprite getSpySkillImageByLv(string lv)
    {
        var row = i.d.db.At("Buildings", "BlackSuite", lv);
        if (row is null) xDebug.LogError("getSpySkillDescByLv unknown lv");
        return getSprite(row is null ? SpriteLibrary.None : row.Text("name"));
    }

    public virtual Sprite getSpyImage() => getSprite(i.d.db.Int("buildings", "blackSuiteLv") switch { < 4 => "MedievalSpy", < 8 => "Spy", _ => "ModernSpy" });

    public virtual string getIntelligenceDescByLv(string lv) => text("Intelligence" + lv);
}
