/*
 * Lists the states in which the council's windows are shown, each as a window, a label, a step
 * that prepares the game's data and, where needed, a step that uses the window, such as pressing a
 * tab. The preparing steps build on Sit, which fills the whole council with defaults, and Lead,
 * which does the same with the player as president. Both use Enforce for the policies and Info for
 * the brotherhoods. Changes to single fields have to come after Sit or Lead, because these
 * overwrite seats, election, tribute and policies.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>What the council looks like to its president, to its members and to players outside it.</summary>
public class CouncilChamberLooks() : Looks(
[
    new("councilUI", "stranger", game => Sit(game, "b8")),
    new("councilUI", "member", game =>
    {
        Sit(game, "b8", "b1");
        game.RankIn("member");
        /// <summary>
        /// Sit has just set this to 0, so the order matters: set before it, the tribute would count
        /// as unpaid.
        /// </summary>
        game.d.db["playerInfo"].SetField("councilTributeUntil", game.d.serverTime + 40_000_000);
    }),
    new("councilUI", "president", game => Lead(game)),
    new("councilUI", "election near", game =>
    {
        // Eight seats leave the last two of the usual ten empty. The election date replaces the
        // much later one from Sit.
        Sit(game, "b8", taken: 8);
        game.d.db["councils"].SetField("nextElection", game.d.serverTime + 2_500_000);
    }),
    new("councilUI", "before the first election", game =>
    {
        // Sit isn't called here, as it would fill the seats that have to be empty.
        game.d.db["councils"]["current"].SetField("brotherhoods", XSONObject.arr);
        RankLooks.Rank(game);
    }),
    new("councilUI", "before the first election, no cities held", game =>
    {
        game.d.db["councils"]["current"].SetField("brotherhoods", XSONObject.arr);
        game.wwBrotherhoodRankArray = XSONObject.arr;
    }),
    new("councilUI", "policies of a president", game => Lead(game), game => game.Press("councilUI/policiesTab")),
    new("councilUI", "policies of a member", game => Sit(game, "b8", "b1"), game => game.Press("councilUI/policiesTab")),
    new("councilUI", "all policies", game => Lead(game, inForce: 16), game =>
    {
        game.Press("councilUI/policiesTab");
        // Index 15 is the sixteenth and last policy, so this shows the list scrolled to its end.
        game.Stage.Screens.Find("councilUI/proclamationList").GetInParents<Engine.ScrollView>().ScrollTo(game.Stage.Screens.Find("councilUI/proclamationList").Children[15]);
    }),
    new("councilHistoryUI", "three councils", game =>
    {
        Sit(game, "b8");
        var history = XSONObject.arr;
        // Each past council is a list with one entry for its first seat. The outer rank is 1,
        // while Info(3) writes rank 4 inside the brotherhood's own data.
        foreach (var at in new[] { 3, 0, 5 }) history.Add(new XSONObject($"[{{\"rank\":1,\"brotherhoodInfo\":{Info(at)}}}]"));
        game.d.db["councils"].SetField("history", history);
    }, game => game.Press("councilUI/historyTab")),
    new("councilHistoryUI", "none", game =>
    {
        Sit(game, "b8");
        game.d.db["councils"].SetField("history", XSONObject.arr);
    }, game => game.Press("councilUI/historyTab")),
    new("councilRespectUI", "due", game => Sit(game, "b8")),
    new("councilRespectUI", "poor", game =>
    {
        Sit(game, "b8");
        // Sit sets the respect to 128, and 12 points are far fewer.
        game.d.db["playerInfo"]["money"].SetField("curPoints", 12);
    }),
    new("councilRespectUI", "paid", game =>
    {
        Sit(game, "b8");
        game.d.db["playerInfo"].SetField("councilTributeUntil", game.d.serverTime + 40_000_000);
    }),
    new("councilDonateUI", "president", game => Lead(game), game => game.Stage.Screens.Find("councilDonateUI/sliderItem").Get<Engine.Slider>().Value = 0.5f),
    new("councilDonateUI", "nothing to give", game =>
    {
        Lead(game);
        game.d.db["brotherhood"].SetField("civilizationRes", 0);
    }),
])
{
    // The three lists belong together: one index gives the name, nation and president of one
    // brotherhood. All need ten entries, since Sit reads up to index 9. They go into JSON without
    // escaping, so a quotation mark or backslash would break it. The different scripts also show
    // how labels cope with them.
    private static readonly string[] names = ["Keepers of the Lantern", "Washington Guard", "東京", "Wölfe des Nordens", "Ordre de la Rose et du Compas", "Щит Севера", "حراس النيل", "Os Navegadores", "Lotus", "Night Watch"];
    private static readonly string[] nations = ["FR", "US", "JP", "DE", "FR", "RU", "EG", "BR", "IN", "UK"];
    private static readonly string[] presidents = ["Konstantin", "Iron Duchess", "花子", "Großmütterchen Ilse", "Capitaine Lumière", "Владимир", "ليلى", "João", "Mei", "Tall Oak"];

    // Index 2, for example, gives rank 3, the icon "bro8", the nation JP and the name 東京.
    private static string Info(int at) =>
        $"{{\"rank\":{at + 1},\"brotherhoodIcon\":\"bro{at * 2 + 4}\",\"brotherhoodNation\":\"{nations[at]}\",\"brotherhoodName\":\"{names[at]}\",\"president\":\"{presidents[at]}\"}}";

    /// <summary>
    /// Fills the given number of seats. The first and the fifth belong to the brotherhoods with the given ids; "b1" is the player's.
    /// Four policies are in force. One of them has started a mission for players, which is still running.
    /// </summary>
    private static void Sit(DataEngine game, string first, string fifth = "b5", int taken = 10)
    {
        var (current, seats) = (game.d.db["councils"]["current"], XSONObject.arr);
        // Points fall by 260 and the buff by 100 per seat: the first has 2600 and 1300, the tenth
        // 260 and 400. More than ten seats would run past the end of the name lists.
        for (var at = 0; at < taken; at++)
            seats.Add(new XSONObject($"{{\"ubid\":\"{at switch { 0 => first, 4 => fifth, _ => "other" + at }}\",\"rank\":{at + 1},\"civPoints\":{2600 - at * 260},\"buff\":{1300 - at * 100},\"brotherhoodInfo\":{Info(at)}}}"));
        current.SetField("brotherhoods", seats);
        current.Set(("respect", 128), ("civPoints", 14_300), ("shopBuff", 50));
        game.d.db["councils"].SetField("nextElection", game.d.serverTime + 300_000_000);
        game.d.db["playerInfo"].SetField("councilTributeUntil", 0);
        Enforce(game, 4);
    }

    private static void Lead(DataEngine game, int inForce = 4)
    {
        // The player's "b1" takes the first seat, and the fifth keeps its default, so no id
        // appears twice. Sit puts four policies in force, which the last call replaces by the
        // wanted number.
        Sit(game, "b1");
        game.RankIn("president");
        Enforce(game, inForce);
    }

    private static void Enforce(DataEngine game, int last)
    {
        // Writes all sixteen policies, those not in force too, so a second call leaves nothing of
        // the first. With 4, policies 1 to 4 are on and policy 4 has an end in the future; with
        // 16, all are on and none has an end.
        for (var at = 1; at <= 16; at++)
            game.d.db["councils"]["current"]["policies"]["policy" + at].Set(("status", at <= last ? 1 : 0), ("funcStart", 0), ("funcEnd", at == 4 && last < 16 ? game.d.serverTime + 30_000_000 : 0));
    }
}
