using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Players get gems as gifts: some each day, more with every seventh daily gift, and some when the palace reaches certain levels.</summary>
internal sealed class Gifts(World world)
{
    private const string Kind = "gifts";
    private const int Week = 7;
    private const string Given = "Purchased";

    private static readonly BSONObject settings = Tables.Of("gameSettings"), packages = settings.Must("shopControl").Must("treasure");

    /// <summary>The fields that say which gifts the player has received. His device has them, too, but doesn't upload them.</summary>
    public static IEnumerable<string> Notes => packages.keys.Select(static package => package + Given);

    public void ComeWhenDue(Player player)
    {
        var info = player["playerInfo"];
        if (info.Long("treasureNext") <= world.Now)
        {
            var times = world.Store.Find(Kind, player.Id).Long("daily") + 1;
            world.Store.Keep(Kind, player.Id, Row.Of(("daily", times)));
            Give(player, "gemPkg1", ("treasureNext", world.Now + DataEngine.PlayersDay));
            if (times % Week == 0) Give(player, "gemPkg2");
        }
        foreach (var package in packages.keys)
            if (packages.Must(package)["palaceLv"]?.n is { } level && player.PalaceLevel >= level && !IsGiven(info, package)) Give(player, package);
    }

    private static bool IsGiven(BSONObject info, string package) => info[package + Given] is { b: true };

    /// <summary>Sends the gems, and a message about them. Both the account and the device note that they were given.</summary>
    private void Give(Player player, string package, params ReadOnlySpan<(string Name, Row.Cell Value)> more)
    {
        var (info, corrections) = (player["playerInfo"], Row.List());
        var gems = Amount(info, package);
        foreach (var (name, value) in (ReadOnlySpan<(string, Row.Cell)>)[(package + Given, true), .. more])
        {
            info.Set((name, value));
            corrections.Add(Row.Of(("cmd", "dbHotfix"), ("key", "playerInfo." + name), ("value", value)));
        }
        player.Keep("playerInfo");
        // This message comes first, so that the player reads what he is being given.
        player.Send(Row.Of(("msgType", "GemGift"), ("gem", $"{gems}")));
        player.Send(Row.Of(("hide", 1), ("rewards", Row.Of(("gem", gems), ("vipPoints", packages.Must(package).Must("vipPoints").n))), ("hotfix", corrections)));
    }

    /// <summary>How many gems the gift contains. The player's device calculates the same number, and shows it to him.</summary>
    private int Amount(BSONObject info, string package) => XSONObject.KeepKey(() =>
    {
        var game = new DataEngine();
        game.d = new Database
        {
            i = game,
            db = Row.Of(
                ("playerInfo", Row.Of(("vip", info["vip"]), (package + Given, IsGiven(info, package)))),
                ("councils", Row.Of(("current", Row.Of(("shopBuff", world.Council.Tree.Long("current", "shopBuff")))))),
                ("gameSettings", Row.Of(("vip", settings["vip"]), ("shopControl", settings["shopControl"])))).ToXSONObject(),
        };
        return game.getShopItemGoodNr("treasure", package, false);
    });
}
