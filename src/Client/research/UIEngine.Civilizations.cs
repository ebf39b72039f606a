using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What a people can learn, by number.</summary>
public partial class UIEngine
{
    [Scene(Optional = true)] public SceneObject civilizationUI, researchUI;

    private const int MostCivilizations = 38;

    public virtual string getCivilizationKeyNameByID(string civID) => civilization(civID).Text("civName");
    public virtual string getCivilizationNameByID(string civID) => civilization(civID) is null ? "" : text("civilizationName" + civID);
    public virtual string getCivilizationDescByID(string civID) => civilization(civID) is null ? "" : text("civilizationDesc" + civID);

    public virtual string getCivilizationPriceByID(string civID) => getNumberText(civilization(civID).Long("civilizationRes"));
    public virtual bool getCivilizationPriceCheckByID(string civID) =>
        i.d.db.Long("playerInfo", "civilizationRes", "curPoints") >= civilization(civID).Long("civilizationRes");

    public virtual string getCivilizationCountdownByID(string civID)
    {
        var record = i.d.db.At("civilizations", "civilization" + civID);
        return getCountdownText(record.Flag("upgrading") ? record.Long("upgradeUntil") - i.d.serverTime : 0);
    }

    public virtual string getUpgradingCivilizationID() => i.cacheCivilizationID;

    public virtual string getCivilizationCountdownWithName() =>
        researched() is ({ } record, var number) ? getCivilizationNameByID(number) + " " + getCountdownDenseText(record.Long("upgradeUntil") - i.d.serverTime) : text("NotEvolving");

    /// <summary>Milliseconds until the people have learned what they are learning; 0 while that is nothing.</summary>
    public long getCivilizationTimeLeft() => researched().Record is { } record ? record.Long("upgradeUntil") - i.d.serverTime : 0;

    public virtual float getCivilizationCountdownProcess()
    {
        if (researched() is not ({ } record, var number)) return 1;
        var time = civilization(number).Long("time") * 1000;
        return time == 0 ? 1 : (time - (record.Long("upgradeUntil") - i.d.serverTime)) / (float)time;
    }

    private XSONObject civilization(string number) => i.d.db.At("Civilizations", "civilization" + number);

    private (XSONObject Record, string Number) researched()
    {
        var records = i.d.db.At("civilizations");
        for (var number = 1; number <= MostCivilizations; number++)
            if (records.At("civilization" + number) is { } record && record.Flag("upgrading")) return (record, number.ToString());
        return default;
    }
}
