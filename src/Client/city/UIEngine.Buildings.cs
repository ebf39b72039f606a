using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>What the screens show about a building, given its id or its type.</summary>
public partial class UIEngine
{
    private const int MostGrowth = 6;

    /// <summary>A building's sprite and color, and the levels at which its look changes.</summary>
    private static readonly Dictionary<string, (string Sprite, string Color, int[] From)> looks = new()
    {
        ["Palace"] = ("palace", "royal", [0, 3, 4, 5, 7, 9]),
        ["EvolutionLab"] = ("evolutionLab", "copper", [0, 6, 10, 16]),
        ["Bank"] = ("bank", "gilt", [0, 6, 12, 16]),
        ["Treasury"] = ("treasury", "gilt", [0, 5, 11, 15, 19]),
        ["Factory"] = ("factory", "copper", [0, 3, 6, 10, 14, 18]),
        ["Warehouse"] = ("warehouse", "roof", [0, 4, 7, 11, 15, 19]),
        ["Barrack"] = ("barrack", "banner", [0, 4, 7, 11, 15, 19]),
        ["Camp"] = ("camp", "cloth", [0, 5, 11, 15, 19]),
        ["BlackSuite"] = ("blackSuite", "violet", [0, 4, 7, 9]),
        ["Cemetery"] = ("cemetery", "slate", [0, 5, 10, 14, 18]),
        ["ForeignMinistry"] = ("foreignMinistry", "violet", [0, 7, 15]),
        ["Intelligence"] = ("intelligence", "slate", [0, 2, 4, 6, 8, 10]),
    };

    public virtual Sprite getBuildingSprite(string buildingType, int lv)
    {
        if (buildingType is not null && looks.TryGetValue(buildingType, out var look))
            return getSprite(look.Sprite + Math.Max(1, look.From.Count(from => lv >= from)));
        xDebug.Log("getBuildingSprite 未知建筑类型，返回空BG");
        return getSprite(SpriteLibrary.None);
    }

    /// <summary>The small things around a building. Each level adds one. A level that changes the building's own look removes them all.</summary>
    public Sprite getBuildingGrowth(string buildingType, int lv)
    {
        if (!looks.TryGetValue(buildingType ?? "", out var look)) return getSprite(SpriteLibrary.None);
        var levels = lv - Math.Max(1, look.From.Last(from => from == 0 || lv >= from));
        return getSprite(levels > 0 ? "growth" + Math.Min(levels, MostGrowth) : SpriteLibrary.None);
    }

    public SKColorF getBuildingColor(string buildingType) => Stage.Theme.Color(looks[buildingType].Color);

    public virtual Sprite getBuildingSpriteByType(string buildingType) => getBuildingSprite(buildingType, 1);
    public virtual Sprite getBuildingSpriteByBID(string buildingID) => getBuildingSprite(typeOf(buildingID), getBuildingLvNumberByBID(buildingID));
    public virtual Sprite getBuildingUpgradeSpriteByBID(string buildingID) => getBuildingSprite(typeOf(buildingID), getBuildingLvNumberByBID(buildingID) + 1);

    /// <summary>The picture of a building on the ground. A building that is still being placed has no record, so it is shown at level 1.</summary>
    public virtual Sprite getBuildingSpriteByInfo(XSONObject buildingInfo) =>
        getBuildingSprite(buildingInfo.Text("buildType"), buildingInfo.Flag("buildingInit") ? 1 : getBuildingLvNumberByBID(buildingInfo.Text("buildingID")));

    public virtual string getBuildingNameByType(string buildingType) => text(buildingType);
    public virtual string getBuildingNameByBID(string buildingID) => getBuildingNameByType(typeOf(buildingID));
    public virtual string getBuildingDescByType(string buildingType) => text(buildingType + "Desc");
    public virtual string getBuildingDescByBID(string buildingID) => getBuildingDescByType(typeOf(buildingID));

    public virtual string getBuildingLvByBID(string buildingID) => "Lv. " + getBuildingLvNumberByBID(buildingID);
    public virtual int getBuildingLvNumberByBID(string buildingID) => building(buildingID).Int("lv");
    public virtual string getBuildingUpgradeLvByBID(string buildingID) => "Lv. " + (getBuildingLvNumberByBID(buildingID) + 1);

    public virtual string getBuildingUpgradeTimeByBID(string buildingID)
    {
        var time = levelOf(building(buildingID), 1).Long("buildTime");
        return time == 0 ? "-:-:-" : getReadableCountdownText(time * 1000);
    }

    /// <summary>The text that says what the next level brings.</summary>
    public virtual string getBuildingUpgradeNoticeByBID(string buildingID)
    {
        var type = typeOf(buildingID);
        if (type != "Barrack") return getBuildingUpgradeNoticeByType(type);
        var unit = levelOf(building(buildingID), 1).Text("unlockUnit");
        return unit == "" ? "" : text("UnlockUnitNotice")
            .Replace("[1]", getUnitTypeShowName(i.d.db.Text("Units", unit, "unitType"))).Replace("[2]", getUnitShowNameByName(unit));
    }

    public virtual string getBuildingUpgradeNoticeByType(string buildingType) => text(buildingType + "Upgrade");

    /// <summary>How much of an upgrade is done, from 0 to 1; 1 if there is no upgrade. The king's time bonus doesn't apply to the first level.</summary>
    public virtual float getBuildingUpgradeProcessByBID(string buildingID)
    {
        var record = building(buildingID);
        if (!record.Flag("upgrading")) return 1;
        var seconds = record.Int("lv") == 0 ? levelOf(record, 1).Long("buildTime") : new UpgradeTerms(i, record.Text("type"), record.Int("lv") + 1).seconds;
        return 1 - share(record.Long("upgradeUntil") - i.d.serverTime, seconds * 1000);
    }

    public virtual string getBankPrintTimeLeft(string buildingID) => getBankPrintTimeLeft(building(buildingID));

    public virtual string getBankPrintTimeLeft(XSONObject bank)
    {
        var left = printTimeLeft(bank);
        return left <= 0 ? text("AlchemyInactive") : text("Alchemizing") + " " + getCountdownDenseText(left);
    }

    public virtual float getBankPrintProcess(string buildingID) => getBankPrintProcess(building(buildingID));

    public virtual float getBankPrintProcess(XSONObject bank)
    {
        var left = printTimeLeft(bank);
        return left < 0 ? 1 : 1 - share(left, Bank.PrintTime(i));
    }

    /// <summary>Tells the player how much money the alchemy that he has just started will bring, and when. The button shows neither.</summary>
    internal void tellAlchemy(string buildingID)
    {
        var bank = building(buildingID);
        toast(text("AlchemyBegun").Replace("[1]", getNumberText(bank.Long("harvestMoney"))).Replace("[2]", roughTime(printTimeLeft(bank) / 1000)), "green");
    }

    public virtual bool isBankPrinting(string buildingID) => building(buildingID).Flag("printing");

    public virtual string getBankPrintProduction(string buildingID)
    {
        var money = printMoney(building(buildingID));
        var bonus = Round.ToInt(money * i.bm.getAlchemyBroBuff());
        return getNumberText(money) + (bonus < 1 ? "" : "+" + getNumberText(bonus)) + "/4" + text("Hour");
    }

    public virtual float getBankPrintProductionProcess(string buildingID)
    {
        var levels = i.d.db.At("Buildings", "Bank");
        return share(printMoney(building(buildingID)), levels.Int("lv" + levels?.Count, "print"));
    }

    private int printMoney(XSONObject bank) => bank.Text("type") == "Bank" ? levelOf(bank).Int("print") : 0;

    private long printTimeLeft(XSONObject bank) =>
        bank.Text("type") == "Bank" && bank.Flag("printing") ? bank.Long("harvestTime") - i.d.serverTime : 0;

    private XSONObject building(string buildingID) => string.IsNullOrEmpty(buildingID) ? null : i.d.db.At("buildings", buildingID);

    private string typeOf(string buildingID) => building(buildingID).Text("type");

    /// <summary>The table's row for a building's level; null if the table has no such level.</summary>
    /// <param name="above">How many levels above the building's present one; negative for a lower level.</param>
    private XSONObject levelOf(XSONObject building, int above = 0) => i.d.db.At("Buildings", building.Text("type"), "lv" + (building.Int("lv") + above));

    private static float share(float part, float whole) => whole == 0 ? 0 : part / whole;
}
