using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Texts and prices of civilizations, by their number.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject civilizationUI;
    [Scene("civilizationUI")] public CtlCivilizationUI ctlCivilizationUI;

    public virtual string getCivilizationKeyNameByID(string civID) => civilization(civID).Text("civName");
    public virtual string getCivilizationNameByID(string civID) => civilization(civID) is null ? "" : text("civilizationName" + civID);
    public virtual string getCivilizationDescByID(string civID) => civilization(civID) is null ? "" : text("civilizationDesc" + civID);

    public virtual string getCivilizationPriceByID(string civID) => getNumberText(termsOf(civID).price);
    public virtual bool getCivilizationPriceCheckByID(string civID) => termsOf(civID).canPay;
    public virtual string getCivilizationCountdownByID(string civID) => getCountdownText(termsOf(civID) is { isRunning: true } terms ? terms.left : 0);

    public virtual string getUpgradingCivilizationID() => i.cacheCivilizationID;

    public virtual string getCivilizationCountdownWithName() =>
        researched() is ({ } record, var number)
            ? getCivilizationNameByID(number) + " " + getCountdownDenseText(record.Long("upgradeUntil") - i.d.serverTime)
            : text("NotEvolving");

    /// <summary>Milliseconds until the people have learned what they are learning; 0 if they are learning nothing.</summary>
    public long getCivilizationTimeLeft() => researched().Record is { } record ? record.Long("upgradeUntil") - i.d.serverTime : 0;

    public virtual float getCivilizationCountdownProcess() => researched() is ({ }, var number) ? getCivilizationProcessByID(number) : 1;

    /// <summary>The share of the civilization that the people have already learned, from 0 to 1.</summary>
    public virtual float getCivilizationProcessByID(string civID)
    {
        var terms = termsOf(civID);
        return terms.seconds == 0 ? 1 : 1 - terms.left / (terms.seconds * 1000f);
    }

    private CivilizationTerms termsOf(string number) => new(i, "civilization" + number);

    private XSONObject civilization(string number) => i.d.db.At("Civilizations", "civilization" + number);

    private (XSONObject Record, string Number) researched()
    {
        var records = i.d.db.At("civilizations");
        foreach (var name in records.Keys())
            if (records.Flag(name, "upgrading")) return (records[name], CivilizationTerms.NumberOf(name));
        return default;
    }

    /// <summary>Announces the civilizations that the people have just learned.</summary>
    internal void tellLearned(string[] civIDs) =>
        celebrate(text("CivilizationLearned").Replace("[1]", string.Join(", ", civIDs.Select(getCivilizationNameByID))), getCivilizationKeyNameByID(civIDs[0]), "success");

    /// <summary>What soldiers gain from a civilization; empty if they gain nothing.</summary>
    public virtual string getCivilizationBonusByID(string civID)
    {
        if (!int.TryParse(civID, out var number) || CivilizationBonus.Of(number) is not { } bonus) return "";
        var soldiers = bonus.Soldiers.Length == Names.Units.Length ? text("AllSoldiers") : string.Join(", ", bonus.Soldiers.Select(getUnitTypeShowName));
        return $"{text(bonus.Stat)} +{bonus.Gain}: {soldiers}";
    }

    /// <summary>The names of the civilizations that the people still have to learn before this one; empty if there are none.</summary>
    public virtual string getCivilizationNeedsByID(string civID) =>
        string.Join(", ", civilization(civID).Text("preID").Split('$', StringSplitOptions.RemoveEmptyEntries)
            .Where(before => !termsOf(before).isKnown).Select(getCivilizationNameByID));

    /// <summary>What a civilization unlocks: levels of buildings, and other civilizations.</summary>
    public virtual string getCivilizationOpensByID(string civID)
    {
        if (i.d.db.At("Civilizations") is not { } civilizations) return "";
        var levels = levelsOpenedBy(civID).Select(opened => getBuildingNameByType(opened.Building) + " " + opened.Level.Replace("lv", "Lv. "));
        var next = from name in civilizations.keys
                   where civilizations.Text(name, "preID").Split('$').Contains(civID)
                   select getCivilizationNameByID(CivilizationTerms.NumberOf(name));
        return string.Join(", ", levels.Concat(next));
    }

    internal bool opensBuildings(string civID) => levelsOpenedBy(civID).Any();

    /// <summary>For each building, the first level that a civilization unlocks.</summary>
    private IEnumerable<(string Building, string Level)> levelsOpenedBy(string civID) =>
        from type in i.d.db.Keys("Buildings")
        let level = i.d.db["Buildings"][type].keys.FirstOrDefault(level => i.d.db.Int("Buildings", type, level, "unlockCiv").ToString() == civID)
        where level is not null
        select (type, level);
}
