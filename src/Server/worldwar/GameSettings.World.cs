/*
 * Builds settings trees for the world war, arenas and positions from constants and short formulas.
 * Numbered keys such as "cityStar3MaxOwner" are put together in loops, and readers like CityPlace
 * compose the same names, so a key and its readers must change together.
 */
using Quorvel.Client;

namespace Quorvel.Server;

public static partial class GameSettings
{
    /// <summary>
    /// In seconds: CityPlace multiplies the attack windows by 1000. Its timetable counts only whole
    /// hours, so a window should be a multiple of this.
    /// </summary>
    private const int Hour = 3600;

    private static BSONObject WorldWar()
    {
        var table = Row.Of(
            ("worldWarVersion", 1),
            ("specialCityList", Row.Each(SpecialCities, _ => 1)), ("specialCityScore", 20), ("specialCityAttackWindow", 2 * Hour), ("specialMaxOwner", 10),
            ("moneyValueRatio", 60), ("materialValueRatio", 60), ("tsValueRatio", 5), ("civResValueRatio", 3));
        // Values grow with the square of the palace level, but "MaxTS" only linearly: level 2
        // gives 200,000, 4,000,000 and 10,000.
        for (var palace = 1; palace <= GameTables.PalaceLevels; palace++)
            table.With(("nationWarBonus" + palace, 10), ($"th{palace}BoxValue", 50_000 * palace * palace), ($"th{palace}MaxValue", 1_000_000 * palace * palace), ($"th{palace}MaxTS", 5000 * palace));
        // CityPlace requires the window and holder limit for each star count that a city can have.
        // Three stars give 6 holders and a garrison of barracks level 12.
        for (var star = 1; star <= 5; star++)
            table.With(($"cityStar{star}AttackWindow", Hour), ($"cityStar{star}MaxOwner", 2 * star), ($"cityStar{star}Defense", Garrison(4 * star)));
        return table;
    }

    private static BSONObject Garrison(int barrackLevel)
    {
        var units = BSONObject.obj;
        // The division drops fractions, so levels 4, 8, 12, 16 and 20 give 1 to 5 stars.
        foreach (var (type, unit) in GameTables.Soldiers(barrackLevel, GameTables.Places(barrackLevel)))
            units.AddField(type, Row.Of(("own", unit.Own), ("unitPhase", unit.Phase), ("star", Math.Min(1 + barrackLevel / 5, 5))));
        return Row.Of(("units", units));
    }

    private static BSONObject Domination()
    {
        var table = Row.Of(("lvFactor", 10));
        for (var star = 1; star <= 5; star++) table.With(("st" + star, star), ($"st{star}v2", star));
        return table;
    }

    private static BSONObject Arenas()
    {
        var table = Row.Of(("resBuffBase", 20), ("honorBuffBase", 200));
        foreach (var kind in new[] { "World", "Nation", "NationWar", "Match", "BroWar" })
            table.With((kind + "NeedHonor", kind == "World"), (kind + "NeedResource", kind == "Nation"));
        // Starts at 0, so that barracks level 0 has an entry too, with zero for both; level 22
        // gives 1100 and 22,000.
        for (var barrack = 0; barrack <= 22; barrack++) table.With(($"barrack{barrack}Honor", 50 * barrack), ($"barrack{barrack}Req", 1000 * barrack));
        for (var speed = 1; speed <= 5; speed++) table.AddField("accelerate" + speed, Row.Of(("gem", 5 * speed), ("minute", 2 * speed)));
        return table;
    }

    private static BSONObject Positions() => Row.Of(
        ("emperor", Row.Of(("money", 20), ("material", 20), ("atk", 10), ("hp", 10))),
        ("chancellor", Row.Of(("money", 15))),
        ("steward", Row.Of(("material", 15))),
        ("marshal", Row.Of(("atk", 8))),
        ("guardian", Row.Of(("hp", 8))),
        ("beggar", Row.Of(("money", 110))),
        ("jester", Row.Of(("atk", 105))));
}
