/*
 * Builds the settings for policies, equipment, loot by star and daily sceptres. Policies and
 * Equipment only hand their own lists to Advantages, which lays out both tables by the same
 * formulas. Qualities and materials are picked by position, so reordering those lists in Names
 * changes costs and amounts here.
 */
using Quorvel.Client;

namespace Quorvel.Server;

public static partial class GameSettings
{
    private static readonly (string Id, string Bonus)[] Civilizations =
    [
        ("cnCiv", "materialBuff"), ("usCiv", "moneyBuff"), ("greeceCiv", "evolveTimeBuff"), ("romaCiv", "civBuildingTimeBuff"), ("ukCiv", "trainTSBuff"),
        ("byzantineCiv", "civBuildingResBuff"), ("franceCiv", "civResBuff"), ("germanyCiv", "militaryBuildingTimeBuff"), ("japanCiv", "trainMoneyBuff"),
        ("russiaCiv", "militaryBuildingResBuff"), ("spainCiv", "alchemyTimeBuff"), ("indiaCiv", "resourceBuildingTimeBuff"), ("mongoliaCiv", "spyMarchTimeBuff"),
        ("egyptCiv", "resourceBuildingResBuff"), ("arabicCiv", "trainSpyTSBuff"),
    ];

    /// <summary>
    /// The last bonus belongs to no civilization: it appears among the buffTypes, but never as a
    /// fixedBuff.
    /// </summary>
    private static readonly string[] PolicyBonuses = [.. Civilizations.Select(civilization => civilization.Bonus), "trainSpyMaterialBuff"];

    private static readonly (string Id, string Bonus)[] Pieces =
    [
        ("ancientDagger", "lightInfantryAtk"), ("fireTotem", "longRangeAtk"), ("billowTomahawk", "navyAtk"), ("evilSickle", "airForceAtk"),
        ("holySword", "heavyInfantryAtk"), ("mithrilHammer", "cavalryAtk"), ("knightCloak", "cavalryHP"), ("fanaticsArmor", "heavyInfantryHP"),
        ("icyRing", "navyHP"), ("elfShield", "lightInfantryHP"), ("marsBelt", "longRangeHP"), ("goddessNecklace", "airForceHP"),
    ];

    /// <summary>
    /// Joined from unit and value, whereas Pieces spells its bonuses out, so a renamed unit has to
    /// be changed there by hand.
    /// </summary>
    private static readonly string[] EquipmentBonuses = [.. from unit in Names.Units from value in new[] { "Atk", "HP" } select unit + value];

    private static BSONObject Policies() => Advantages("policies", Civilizations, Names.PolicyItems, PolicyBonuses, "pearl", "Pearl");

    private static BSONObject Equipment() => Advantages("equipments", Pieces, Names.EquipmentItems, EquipmentBonuses, "obsidian", "Obsidian");

    private static BSONObject Advantages(string table, (string Id, string Bonus)[] all, string[] materials, string[] bonuses, string special, string Special)
    {
        var rows = BSONObject.obj;
        // Each row takes three different materials out of the first six: index 0 takes 0, 1 and 3,
        // index 5 takes 5, 0 and 2. From index 6 on, the choices repeat.
        for (var index = 0; index < all.Length; index++)
            rows.AddField(all[index].Id, Row.Of(
                ("itemType1", materials[index % 6]), ("itemType2", materials[(index + 1) % 6]), ("itemType3", materials[(index + 3) % 6]),
                ("fixedBuff", all[index].Bonus)));
        return Row.Of(
            ("slotUnlockCondition", ByPalace(palace => 1 + palace / 3).AndByVip(vip => vip / 4)),
            // Five levels in each of the five qualities.
            ("mainAttrLv", Row.Each("lv", 1, 25, level =>
            {
                // Level 7 has quality 1 and step 2, so it unlocks at palace 6 and needs 2 sceptres
                // and 4 * 2 = 8 items. Sceptres and items start low again with each quality, but
                // time and effect keep rising.
                var (quality, step) = ((level - 1) / 5, (level - 1) % 5 + 1);
                return Row.Of(
                    ("quality", Names.Qualities[quality]), ("unlockPalace", 5 + quality), ("needSceptreNumber", step), ("needItemNumber", 4 * step),
                    ("time", 600 * level * level), ("effect", level));
            })),
            ("secondAttrLv", Row.Each("lv", 1, 5, level => Row.Of(
                ("itemType", special), ("needNumber", 5 * level * level), ("time", 3600 * level * level), ("effect", 10 * level)))),
            (table, rows),
            ("buffTypes", Row.List(bonuses)), ("itemArray", Row.List(materials)),
            ("randomBuffPrice", 30), ("attachBuffMinLv", 6), ("exchangeRate", 6),
            ("dailyLootControl", ByPalace(palace => 100 * palace)),
            (Special + "DailyLootControl", ByPalace(palace => 5 + palace).AndByVip(vip => vip)));
    }

    /// <summary>
    /// The numbers for the five qualities add up to 90 - 2 * star: 88 at one star, 80 at five. One
    /// star allows only the first sceptre quality.
    /// </summary>
    private static BSONObject KingLoot() => Row.Each("star", 1, 5, star => Row.Of(
        ("White", 60 - 10 * star), ("Green", 30), ("Blue", 5 * star), ("Purple", 2 * star), ("Orange", star),
        ("minValue", 5 * star * star), ("maxValue", 15 * star * star),
        ("minPearl", star - 1), ("maxPearl", star + 1), ("minObsidian", star - 1), ("maxObsidian", star + 1),
        ("minSceptre", 0), ("maxSceptre", 1 + star), ("sceptreQuality", Row.List(Names.Qualities[..star])),
        ("maxLoot", 3 * star)));

    private static BSONObject SceptresADay() =>
        ByPalace(palace => Sceptres(40 + 4 * palace)).AndByVip(vip => Sceptres(4 * vip));

    /// <summary>
    /// Each quality gets half of the one before, rounded down: palace 10 gives 80, 40, 20, 10 and
    /// 5, while VIP 1 gives 4, 2, 1, 0 and 0.
    /// </summary>
    private static BSONObject Sceptres(int white) =>
        Row.Each(Names.Qualities, quality => Math.Max(white >> Array.IndexOf(Names.Qualities, quality), 0));
}
