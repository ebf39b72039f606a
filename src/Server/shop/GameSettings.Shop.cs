/*
 * Builds the shop's tables as trees from constants and from the lists in Names: boosters and
 * boxes, timed packages, goods with their prices, and the texts for sharing. The methods share no
 * state, and Shop gets the goods common to two of its sections from Coins. Positions matter: the
 * order of Names.Boosters decides the shop order, and the place of a quality in Names.Qualities
 * decides its prices and bonuses, so reordering either list changes the shop.
 */
using Quorvel.Client;

namespace Quorvel.Server;

public static partial class GameSettings
{
    private static BSONObject Items()
    {
        // Counts on through the boosters, the boxes and the card, so that no two of them share a
        // place.
        var order = 1;
        var table = Row.Each(Names.Boosters, name =>
        {
            var week = name.EndsWith("7Day");
            var attack = name.Contains("Atk");
            // The scope is what precedes "Atk" or "Health". A name with neither would make IndexOf
            // return -1 and the range throw. For example, "allAtk7Day" would give scope "all", 100
            // * 5 = 500 gems and 604,800 seconds.
            var scope = name[..name.IndexOf(attack ? "Atk" : "Health", StringComparison.Ordinal)];
            return Row.Of(
                ("inShop", true), ("shopOrder", order++), ("gemPrice", (scope == "all" ? 100 : 30) * (week ? 5 : 1)), ("type", "unitBuff"),
                ("scope", scope), ("subType", attack ? "atk" : "health"), ("buffEffect", 20), ("time", (week ? 7 : 1) * 86_400));
        });
        // The boxes cost 40, 80 and 120 gems, and only the second has the subtype "kingship".
        for (var box = 1; box <= 3; box++)
            table.AddField("box" + box, Row.Of(
                ("inShop", true), ("shopOrder", order++), ("gemPrice", 40 * box), ("type", "treasureBox"), ("subType", box == 2 ? "kingship" : "scrollItem")));
        return table.With(
            ("ShadowCard", Row.Of(("inShop", true), ("shopOrder", order), ("gemPrice", 20), ("type", "shadowCard"), ("gemPriceRatio", 2), ("gemPriceExpeditionMax", 200), ("gemPriceMax", 200))),
            ("shadowCard", Row.Of(("gemPriceMax", 200))));
    }

    private static BSONObject Packages()
    {
        (string Name, int Price, int Days, int Effect, int Vip)[] items =
        [
            ("StaminaLimit", 60, 7, 50, 0), ("StaminaUnlimited", 200, 1, 100, 3), ("DoubleLoot", 80, 1, 100, 0), ("DoubleGold", 80, 1, 100, 0),
            ("DoubleMaterial", 80, 1, 100, 0), ("ReduceBuildingTime", 100, 1, 20, 0), ("ReduceScrollTime", 50, 1, 20, 0), ("ReduceScrollTime2", 90, 1, 40, 2),
            ("ReduceWWTS", 50, 1, 20, 0), ("ReduceWWTS2", 90, 1, 40, 2), ("PalacePkgLv5", 500, 0, 0, 0), ("PalacePkgLv7", 1500, 0, 0, 0), ("PalacePkgLv9", 4000, 0, 0, 0),
        ];
        var order = 1;
        return Row.Each(items.Select(item => item.Name), name =>
        {
            // The row is found by position, not by name, so this must run before order++ below,
            // once per name and in the order of items. At order 1 it reads items[0], StaminaLimit:
            // 60 gems, a normal price of 120 and 604,800 seconds.
            var (_, price, days, effect, vip) = items[order - 1];
            var row = Row.Of(
                ("inShop", true), ("minVersion", 0), ("shopOrder", order++), ("palaceRatio", days == 0 ? 0 : 25), ("normalPrice", price * 2), ("gemPrice", price),
                ("time", days * 86_400), ("effect", effect));
            // Only packages with a VIP level get the field "vipLv"; for the others it is absent
            // rather than 0.
            return vip == 0 ? row : row.With(("vipLv", vip));
        });
    }

    private static BSONObject Shop()
    {
        var resources = BSONObject.obj;
        // Makes twelve entries, from "moneySmall" with refill 10 to "civilizationResLarge" with
        // refill 100.
        foreach (var resource in new[] { "money", "material", "timeSand", "civilizationRes" })
            foreach (var (size, refill) in new[] { ("Small", 10), ("Medium", 50), ("Large", 100) })
                resources.AddField(resource + size, Row.Of(("icon", resource + size), ("goodType", resource), ("refill", refill)));

        var treasure = BSONObject.obj;
        foreach (var (name, gems) in new[] { ("gemPkg1", 60), ("gemPkg2", 320), ("gemPkg3", 680), ("gemPkg4", 1400), ("gemPkg5", 3600), ("gemPkg6", 7500) })
            treasure.AddField(name, Row.Of(("gem", gems)));

        var brotherhood = Coins(1);
        // Each quality costs four times as much as the one before it: 40, 160, 640 and so on.
        foreach (var quality in Names.Qualities)
            brotherhood.AddField("sceptre" + quality, Row.Of(
                ("icon", "sceptre"), ("goodType", "sceptre"), ("goodQuality", quality), ("bg", "bg" + quality), ("amount", 1),
                ("price", 40L << (2 * Array.IndexOf(Names.Qualities, quality)))));

        var addon = BSONObject.obj;
        foreach (var quality in Names.Qualities)
        {
            // Grows fivefold with each quality: 1, 5, 25, which makes 200, 1,000 and 5,000 for the
            // sceptres and 20, 100 and 500 for the king items.
            var worth = (int)Math.Pow(5, Array.IndexOf(Names.Qualities, quality));
            addon.With(("sceptre" + quality, 200 * worth), ("kingItem" + quality, 20 * worth));
        }
        // The experience packages hold 200, 800 and 1,800 for 20, 40 and 60, so a larger one gives
        // more for its price.
        return Row.Of(
            ("resource", resources), ("arena", Coins(2)), ("brotherhood", brotherhood),
            ("item", Row.Each("expPkg", 1, 3, size => Row.Of(("icon", "exp"), ("goodType", "exp"), ("amount", 200 * size * size), ("price", 20 * size)))),
            ("treasure", treasure), ("vipBonus", 10), ("firstPurchaseBonus", 100), ("gemAddon", addon));
    }

    /// <summary>
    /// The ratio changes only the prices, not the amounts: 100,000 money costs 50 in the
    /// brotherhood's section and 100 in the arena's.
    /// </summary>
    private static BSONObject Coins(int ratio) => Row.Of(
        ("moneyPkg", Row.Of(("icon", "money"), ("goodType", "money"), ("amount", 100_000), ("price", 50 * ratio))),
        ("materialPkg", Row.Of(("icon", "material"), ("goodType", "material"), ("amount", 100_000), ("price", 50 * ratio))),
        ("timeSandPkg", Row.Of(("icon", "timeSand"), ("goodType", "timeSand"), ("amount", 5000), ("price", 60 * ratio))),
        ("scrollPkg", Row.Of(("icon", "scroll"), ("goodType", "scroll"), ("amount", 5), ("price", 80 * ratio))),
        ("itemPkg", Row.Of(("icon", "item"), ("goodType", "item"), ("amount", 5), ("price", 40 * ratio))));

    private static BSONObject Share()
    {
        var table = Row.Of(("validUntil", 0), ("gem", 5));
        // The languages are keys beside "validUntil" and "gem", and each gets the same texts.
        foreach (var language in Names.Languages)
            table.AddField(language, Row.Of(
                ("title", "Quorvel"), ("text", ""), ("url", ""), ("imgUrl", ""), ("titleUrl", ""), ("site", "Quorvel"), ("siteUrl", ""), ("comment", ""), ("contentType", "Webpage")));
        return table;
    }
}
