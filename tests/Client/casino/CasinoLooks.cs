/*
 * Lists the states in which the casino and its two prize windows are to be looked at, and passes
 * them to the Looks base class. Each entry names a window and a state, and has an action that
 * writes this state straight into the game's data. The entries for the casino start with Have and
 * then override single values, so Have has to come first. The entries for prizes put them into
 * "bet" through Win, where a real bet leaves them too, and add Deal to let time pass.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class CasinoLooks() : Looks(
[
    new("casinoUI", "ready", game => Have(game, 100_000, 300)),
    new("casinoUI", "cannot pay", game => Have(game, 420, 1)),
    new("casinoUI", "free bets", game =>
    {
        Have(game, 100_000, 300);
        game.d.db["playerInfo"]["vip"].SetField("vipBetLeft", 3);
    }),
    new("casinoUI", "highest stakes", game =>
    {
        Have(game, 8_000_000, 12_000);
        game.d.db["buildings"].SetField("barrackLv", 20);
    }),
    new("casinoUI", "small treasury, bonus from the council", game =>
    {
        Have(game, 50_000, 300);
        // This must follow Have, which sets the limit to 10,000,000. With 50,000 in the treasury,
        // only 10,000 more fit.
        game.d.db["playerInfo"]["money"].SetField("maxPoints", 60_000);
        game.d.db["buildings"].SetField("barrackLv", 20);
        Help(game);
    }),
    new("casinoUI", "full store", game =>
    {
        Have(game, 100_000, 300);
        game.d.db["playerInfo"]["timeSand"].SetField("curPoints", game.d.db.Long("playerInfo", "timeSand", "maxPoints"));
    }),
    new("oneRewardUI", "goods", game => Win(game, """[{"type":"money","amount":1234}]"""), Deal),
    new("oneRewardUI", "scroll", game => Win(game, """[{"type":"scroll","amount":1,"index":"scroll7"}]"""), Deal),
    new("oneRewardUI", "full store", game =>
    {
        game.d.db["playerInfo"]["material"].SetField("curPoints", game.d.db.Long("playerInfo", "material", "maxPoints"));
        Win(game, """[{"type":"material","amount":112345}]""");
    }, Deal),
    new("tenRewardsUI", "ten prizes", game =>
    {
        foreach (var resource in new[] { "money", "material", "timeSand", "civilizationRes" }) game.d.db["playerInfo"][resource].SetField("maxPoints", 5_000_000);
        Win(game, Ten);
    }, Deal),
    new("tenRewardsUI", "full stores", game =>
    {
        // Leaves room for 100 of each resource, which is less than any resource prize in Ten. Of
        // 112,345 money, 112,245 don't fit.
        foreach (var resource in new[] { "money", "material", "timeSand", "civilizationRes" })
            game.d.db["playerInfo"][resource].SetField("curPoints", game.d.db.Long("playerInfo", resource, "maxPoints") - 100);
        Win(game, Ten);
    }, Deal),
])
{
    private const string Ten = """
        [{"type":"money","amount":112345},{"type":"scroll","amount":1,"index":"scroll7"},{"type":"item","amount":1,"index":"item4"},{"type":"material","amount":98765},{"type":"scroll","amount":1,"index":"scroll3"},
         {"type":"timeSand","amount":1432},{"type":"item","amount":1,"index":"item12"},{"type":"civilizationRes","amount":9876},{"type":"scroll","amount":1,"index":"scroll21"},{"type":"item","amount":1,"index":"item30"}]
        """;

    private static void Have(DataEngine game, long gold, long gems)
    {
        game.d.db["playerInfo"]["money"].Set(("curPoints", gold), ("maxPoints", 10_000_000));
        game.d.db["playerInfo"].SetField("gem", gems);
        // No free bets are left and the next refresh is far off, so an entry that wants free bets
        // sets them after this call.
        game.d.db["playerInfo"]["vip"].Set(("vipBetLeft", 0), ("vipNextRefresh", game.d.serverTime + 50_000_000));
    }

    private static void Help(DataEngine game)
    {
        // The policy is written first, so that updateResourceBuff finds it when it runs.
        game.d.db["councils"]["current"]["policies"]["policy6"].Set(("status", 1), ("funcNum", 10));
        game.bm.updateResourceBuff();
    }

    private static void Win(DataEngine game, string prizes) => game.d.db["bet"].SetField("prizes", new XSONObject(prizes));

    /// <summary>Waits until all prizes have appeared, one after another.</summary>
    private static void Deal(DataEngine game)
    {
        for (var step = 0; step < 30; step++) game.Stage.Advance(Engine.Clock.LongestAdvance);
    }
}
