using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>A player's standing is what prices depend on: his stores, palace and barracks, and how strong his soldiers are.</summary>
public sealed partial class Player
{
    private const string Former = "former";
    private const long Lately = 5 * Minute;

    /// <summary>
    /// The player's present standing, and two earlier ones, some minutes apart. When his device pays for something, the server accepts the price that
    /// belongs to any of these standings.
    /// </summary>
    internal IEnumerable<BSONObject> Standings => SectionOrNull(Former) is { } former ? [Standing, former.Must("last"), former.Must("before")] : [Standing];

    private BSONObject Standing => Row.Of(
        ("stores", Row.Each(Names.Resources, store => Row.Of(("maxPoints", this["playerInfo"].Long(store, "maxPoints"))))),
        ("buildings", Row.Of(("palaceLv", SectionOrNull("buildings").Long("palaceLv")), ("barrackLv", Math.Clamp(SectionOrNull("buildings").Long("barrackLv"), 0, DataEngine.LastBarrack)))),
        ("units", Row.Each(Names.Units, type => Row.Of(("atk", this["units"].Long(type, "atk")), ("health", this["units"].Long(type, "health"))))));

    /// <summary>Notes the present standing before an upload changes it, but at most once every five minutes.</summary>
    internal void NoteStanding()
    {
        var former = SectionOrNull(Former);
        if (former.Long("until") > world.Now) return;
        var now = Standing;
        Replace(Former, Row.Of(("until", world.Now + Lately), ("last", now), ("before", former?["last"] ?? now)));
    }
}
