/*
 * Builds an arena as one BSONObject with up to three sets of places: "cities" for what concerns
 * everybody, "player" for the player's own troops, and "brotherhood" for those of his fellow
 * members. OpenArena first creates all places empty or with their owners, then adds armies,
 * marches and a battle to them. Only then does it convert the whole to an XSONObject and make it
 * the game's active arena. City, Owner, March and Army make the single records, with all times
 * relative to the server time read at the start.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>
/// An arena in the middle of a war, as a device stores it. The player, a member of his brotherhood and strangers hold places, and their troops wait,
/// march and fight.
/// </summary>
public static class SampleArena
{
    /// <summary>
    /// Serves as the arena's "uaid", as its key in rtsArenaData, as activeUAID and as the "uaid" of
    /// each march, which must all agree.
    /// </summary>
    public const string Id = "match-1";

    private static readonly string[] buffs = ["money", "material", "weapon", "civilizationRes", "atk", "gem", "honor", "hp", "speed"];

    private static readonly (string Id, string Name, string Nation)[] strangers = [("e1", "Iron Duchess", "DE"), ("e2", "夜の見張り団は南の勇敢なふくろうたち", "CN"), ("e3", "Wandering Tom", "US"), ("e4", "ليلى", "SA")];

    /// <summary>
    /// Gives the game the sample arena, as if the player had just opened it. Its places are in the same order as in the settings. The first city
    /// belongs to the player, the second to a member of his brotherhood (if he is in one), and the third to nobody.
    /// </summary>
    public static XSONObject OpenArena(this DataEngine game)
    {
        var (now, own) = (game.d.serverTime, game.getUBID());
        string[] ids = [.. game.d.db["gameSettings"]["RTSLocations"].keys];
        var cities = ids.Where(id => !id.Contains("rally")).ToList();
        // Null if nobody but the player is in the list. City then gives the second city to
        // strangers[1], because 1 % 4 is 1.
        var fellow = game.d.db["brotherhood"]["members"]?.list.FirstOrDefault(member => member.Text("memberID") != game.d.uuid);
        // The settings need at least one rally point and nine cities, because First throws without
        // a match and cities[8] is the highest index used below.
        var rally = ids.First(id => id.Contains("rally"));
        var arena = Row.Of(("ctl", Row.Of(("uaid", Id), ("arenaType", "Match"), ("version", 1), ("until", now + 1_234_000), ("strongest", 40_000))));
        arena.AddField("cities", Row.Each(ids, id => City(id)));
        arena.AddField("player", Row.Of(("publicVersion", 1), ("privateVersion", 1), ("cities", Row.Each(ids, _ => Place()))));
        // Without a brotherhood ID this part is left out, and the block that fills it is skipped.
        if (own is { Length: > 0 }) arena.AddField("brotherhood", Row.Of(("version", 1), ("cities", Row.Each(ids, _ => Place().With(("marchChannels", BSONObject.obj))))));

        var player = arena["player"]["cities"];
        // The player's "deployData" is a single army. In the brotherhood's places it holds one
        // army for each member, under the member's ID.
        player[rally].SetField("deployData", Army(game.d.username, game.getPlayerNation(), 240, 60));
        player[cities[0]].SetField("deployData", Army(game.d.username, game.getPlayerNation(), 120, 0));
        March(player, rally, cities[2], "m1", game.d.username, game.getPlayerNation());
        // City gives cities[4] to strangers[0] as well, since 4 % 4 is 0, so this attacker sets
        // out from his own city.
        March(arena["cities"], cities[4], cities[0], "m2", strangers[0].Name, strangers[0].Nation);
        March(arena["cities"], cities[5], cities[8], "m3", strangers[2].Name, strangers[2].Nation);
        if (arena["brotherhood"]?["cities"] is { } fellows)
        {
            March(fellows, rally, cities[3], "m4", fellow.Text("memberName"), "FR");
            fellows[cities[1]]["deployData"].AddField(fellow.Text("memberID"), Army(fellow.Text("memberName"), "FR", 90, 12));
        }
        // The key joins the IDs of the two opponents in the order of p1 and p2.
        arena["cities"][cities[0]]["battleKeys"].AddField($"{strangers[1].Id}:{game.d.uuid}", Row.Of(
            ("p1", Row.Of(("nation", strangers[1].Nation), ("username", strangers[1].Name), ("vipPoints", 0))),
            ("p2", Row.Of(("nation", game.getPlayerNation()), ("username", game.d.username), ("vipPoints", 0)))));

        var opened = arena.ToXSONObject();
        game.rtsArenaData = XSONObject.obj.With((Id, opened));
        game.activeUAID = Id;
        // The guide's notices about the map count as read, so that none of them appears.
        foreach (var deed in (ReadOnlySpan<string>)[CtlNoticeUI.FirstLanding, CtlNoticeUI.FirstMarch]) game.u.ctlNoticeUI.finishErrand(deed);
        return opened;

        BSONObject City(string id)
        {
            // A rally point isn't in the list of cities, so it gets -1, on which the choices below
            // depend. For the city at 4, they give the buff "atk" with 10 + 1 * 5 = 15, and 1 + 4
            // = 5 points.
            var at = cities.IndexOf(id);
            // The owner is chosen by the first case that fits. Rally points and the cities at 2,
            // 7, 12 and so on have none. The other cities from 3 on go to the strangers in turn: 3
            // to strangers[3], 8 to strangers[0].
            return Row.Of(("version", 1), ("cityType", at < 0 ? "rally" : "normal"), ("buffType", at < 0 ? "" : buffs[at % buffs.Length]), ("buffNr", 10 + at % 3 * 5), ("resLeft", at < 0 ? 0 : 118_250),
                ("points", at < 0 ? 0 : 1 + at % 5), ("deployTotal", Math.Max(0, at) % 10), ("memo", at == 1 ? "Hold this place until the end!" : ""), ("marchData", BSONObject.obj), ("battleKeys", BSONObject.obj),
                ("ownerInfo", at switch
                {
                    < 0 or 2 => BSONObject.obj,
                    0 => Owner(game.d.uuid, game.d.username, game.getPlayerNation(), own ?? ""),
                    1 when fellow is not null => Owner(fellow.Text("memberID"), fellow.Text("memberName"), "FR", own),
                    _ when at % 5 == 2 => BSONObject.obj,
                    _ => Owner(strangers[at % 4].Id, strangers[at % 4].Name, strangers[at % 4].Nation, ""),
                }));
        }

        BSONObject Owner(string id, string name, string nation, string brotherhood)
        {
            var owner = Row.Of(("uuid", id), ("username", name), ("nation", nation), ("ubid", brotherhood), ("occupiedSince", now - 754_000));
            // Strangers pass an empty brotherhood ID, as does a player without a brotherhood, and
            // so get no icon or name.
            return brotherhood == "" ? owner : owner.With(("brotherhood", Row.Of(("brotherhoodIcon", "bro4"), ("brotherhoodName", "Keepers of the Lantern"))));
        }

        // A march is stored at its target, under its own ID, and the source is only named in it.
        // 400 of its 1000 seconds have passed.
        void March(BSONObject places, string source, string target, string id, string name, string nation) => places[target]["marchData"].AddField(id, Army(name, nation, 80, 25).With(
            ("uaid", Id), ("umid", id), ("sourceCity", source), ("targetCity", target), ("ucid", "normal"), ("startTime", now - 400_000), ("channelMarchEnd", now + 600_000)));

        BSONObject Army(string name, string nation, int infantry, int cavalry)
        {
            var units = BSONObject.obj;
            // A type with no soldiers gets no entry, so an army of 120 and 0 contains only light
            // infantry. The entries are keyed by the unit's name in phase 1, not by its type.
            foreach (var (type, own) in new[] { ("lightInfantry", infantry), ("cavalry", cavalry) })
                if (own > 0) units.AddField(game.u.getUnitNameByTypePhase(type, 1), Row.Of(("unitType", type), ("unitPhase", 1), ("own", own), ("star", 1), ("atk", 40), ("health", 110)));
            return Row.Of(("units", units), ("username", name), ("nation", nation), ("vipPoints", 0));
        }
    }

    private static BSONObject Place() => Row.Of(("deployData", BSONObject.obj), ("marchData", BSONObject.obj));
}
