using System.Globalization;

namespace Quorvel.Client;

/// <summary>What quests count, such as battles won or the levels of buildings. Each number has the name that the table of quests uses for it.</summary>
public partial class Task
{
    private static readonly string[] buildings =
        ["palace", "barrack", "camp", "foreignMinistry", "bank", "treasury", "factory", "warehouse", "cemetery", "intelligence", "evolutionLab"];

    private static readonly string[] buildingNumbers = [.. buildings.Select(type => type + "Lv"), .. buildings.Select(type => type + "Nr")];

    private static readonly string[] battleNumbers =
    [
        .. from kind in new[] { "match", "campaign", "bro", "ww" } from number in new[] { "Count", "Won", "Lost" } select kind + "Battle" + number,
        "broDonation",
    ];

    private static readonly string[] totals = ["gloryMedals", "expeditionCount", "wonCount"];

    /// <summary>One entry for each civilization.</summary>
    private string[] civilizations = [], civUnlocked = [], civStat = [];

    /// <summary>The numbers as of the last update.</summary>
    public readonly Dictionary<string, int> hashTable = [];

    /// <summary>Updates all numbers. If one is missing in the database, its group and the groups after it stay as they were.</summary>
    public virtual void refreshInfo()
    {
        try
        {
            i.startTimeTrace();
            var db = i.d.db;
            Note(buildingNumbers, db["buildings"], buildingNumbers);
            Note(civUnlocked, db["civilizations"], civilizations, "unlocked");
            Note(civStat, db["civilizations"], civilizations, "curStat");
            Note(battleNumbers, db["playerInfo"], battleNumbers);
            Note(totals, db["battles"], totals);
            Note(Names.Strategies, db["strategies"], Names.Strategies, "strength");
            hashTable["ubid"] = i.getUBID() == "" ? 0 : 1;
            i.timeTrace("hashTable 数据更新完毕");
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
        }
    }

    /// <summary>Updates the guide at once, for instance after a building has been placed.</summary>
    public virtual void refreshGuideInfo() => i.guard(() =>
    {
        Note(buildingNumbers, i.d.db["buildings"], buildingNumbers);
        guideTask();
    });

    /// <summary>Stores a group of numbers: either all of them or, if one is missing, none.</summary>
    private void Note(string[] names, XSONObject section, string[] keys, string field = null)
    {
        Span<int> numbers = stackalloc int[names.Length];
        for (var at = 0; at < names.Length; at++)
            numbers[at] = unchecked((int)(long)(field is null ? section[keys[at]] : section[keys[at]][field]).GetNumber());
        for (var at = 0; at < names.Length; at++) hashTable[names[at]] = numbers[at];
    }

    private void NameCivilizations()
    {
        var count = i.d.db.At("Civilizations")?.Count ?? 0;
        (civilizations, civUnlocked, civStat) = (numbered("civilization"), numbered("civUnlocked"), numbered("civStat"));

        string[] numbered(string name) => [.. Enumerable.Range(1, count).Select(number => name + number.ToString(CultureInfo.InvariantCulture))];
    }
}
