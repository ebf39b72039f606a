using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Texts and pictures of boosters and other items, and the bonuses of the positions at a throne.</summary>
public partial class UIEngine
{
    private static readonly (string Field, string Text, string After)[] placeBonuses =
        [("money", "MoneyBonus", "% "), ("material", "MaterialBonus", "%"), ("atk", "AtkBonus", "%"), ("hp", "HpBonus", "%")];

    /// <summary>An item's title. A booster is named after the soldiers that it strengthens.</summary>
    public virtual string getPlayerItemTitle(string pkgName) => isBooster(pkgName) ? boosted(pkgName) + " " + text("Buff") : text(pkgName + "Name");

    public virtual string getPlayerItemDesc(string pkgName)
    {
        var item = i.d.db.At("gameSettings", "itemControl", pkgName);
        if (!isBooster(pkgName)) return "";
        var days = pkgName.Contains("7Day") ? "7 " + text("D") : pkgName.Contains("1Day") ? "1 " + text("D") : "";
        return boosted(pkgName) + " " + getRedText(text(item.Text("subType"))) + " + " + getGreenText(getNumberText(item.Long("buffEffect"))) + "%, " + days;
    }

    /// <summary>The description as the screen draws it: the whole bonus is green, and a week is written as seven days. Null if there is none.</summary>
    public string drawnPlayerItemDesc(string pkgName)
    {
        var item = i.d.db.At("gameSettings", "itemControl", pkgName);
        return pkgName == "ShadowCard" ? text("ShadowCardDesc") : !isBooster(pkgName) ? null
            : boosted(pkgName) + " : " + text(item.Text("subType")) + getGreenText(" + " + item.Int("buffEffect") + "%") + ", " + getDuration(item.Int("time"));
    }

    /// <summary>Shows which soldiers a booster strengthens, whether it raises their health or their attack, and by how much.</summary>
    internal void showBooster(XSONObject item, Image soldiers, Image stat, Text percent)
    {
        soldiers.Sprite = item.Text("scope") is "all" ? getSprite("unitAll") : getCurrentUnitImageByType(item.Text("scope"));
        stat.SpriteName = item.Text("subType") == "health" ? "IconHitpoint" : "IconDamage";
        percent.Value = item.Int("buffEffect") + "%";
    }

    public virtual string getPlayerItemV2Title(string pkgName) => text(pkgName + "Title");

    public virtual string getPlayerItemV2Desc(string pkgName)
    {
        var item = i.d.db.At("gameSettings", "itemControlV2", pkgName);
        var effect = getNumberText(value("effect"));
        var time = getGreenText(getReadableTime((int)value("time")));
        var (first, second) = pkgName switch
        {
            "StaminaLimit" => (getGreenText(effect), time),
            "StaminaUnlimited" or "DoubleLoot" => (null, time),
            "DoubleGold" or "DoubleMaterial" => (getGreenText("+" + effect + "%"), time),
            "ReduceBuildingTime" or "ReduceScrollTime" or "ReduceScrollTime2" or "ReduceWWTS" or "ReduceWWTS2" => (getGreenText(effect + "%"), time),
            "PalacePkgLv5" or "PalacePkgLv7" or "PalacePkgLv9" => (getGreenText(text("Palace")), null),
            _ => (null, null),
        };
        return text(pkgName + "Desc").Replace("[1]", first ?? "[1]").Replace("[2]", second ?? "[2]");

        long value(string name) => item.At(name) is null ? 1 : item.Long(name);
    }

    /// <summary>The description as the screen draws it: a week is seven days, not 168 hours. Null if the item has no duration.</summary>
    public string drawnPlayerItemV2Desc(string pkgName) =>
        i.d.db.Int("gameSettings", "itemControlV2", pkgName, "time") is > 0 and var time
            ? getPlayerItemV2Desc(pkgName).Replace(getReadableTime(time), getDuration(time)) : null;

    public virtual string getPlayerItemV2Countdown(string pkgName) => getCountdownText(i.getPlayerItemV2Countdown(pkgName));

    public virtual string getRTSPositionTitle(string position) => text(position + "Title");

    /// <summary>The bonuses of a position at a throne, such as "emperor". Numbers above 100 are losses: 110 means 10 percent less.</summary>
    public virtual string getRTSPositionDesc(string position)
    {
        var (place, line) = (i.d.db.At("gameSettings", "RTSPositions", position), "");
        foreach (var (field, name, after) in placeBonuses)
            if (place.At(field) is not null && place.Int(field) is var bonus) line += text(name) + " " + (bonus <= 100 ? "+" + bonus : "-" + (bonus - 100)) + after;
        return line;
    }

    /// <summary>Whether an item is a booster, not a box or a card.</summary>
    private bool isBooster(string pkgName) => i.d.db.Text("gameSettings", "itemControl", pkgName, "type") is not ("treasureBox" or "shadowCard");

    private string boosted(string pkgName) =>
        i.d.db.Text("gameSettings", "itemControl", pkgName, "scope") is var scope && scope == "all" ? text("AllUnits") : getUnitTypeShowName(scope);
}
