using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Spies, and what the intelligence bureau knows. Without a spy house there are none.</summary>
public partial class UIEngine
{
    [Scene(Optional = true)] public SceneObject trainSpyUI, marchSpyUI;

    private const int SpyMarchTime = 4 * Hour * 1000;

    private BlackSuite spyHouse => blackSuiteObj?.Get<BlackSuite>();

    public virtual string getCurrentSpyPopulationDesc() => getNumberText(spyHouse?.getCurrentSpyNumber() ?? 0) + "/" + getNumberText(spyHouse?.getMaxSpyNumber() ?? 0);
    public virtual float getCurrentSpyPopulationPercent() => spyHouse is { } house ? share(house.getCurrentSpyNumber(), house.getMaxSpyNumber()) : 0;

    public virtual string getSpyMarchCountdown() =>
        spyHouse?.getMarchCountdownTime() is > 0 and var left ? text("SpyMarching") + " " + getCountdownDenseText(left) : text("SpyInactive");

    /// <summary>Share of the way that the spies have behind them.</summary>
    public virtual float getSpyMarchPercent() => 1 - (float)(spyHouse?.getMarchCountdownTime() ?? 0) / SpyMarchTime;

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
