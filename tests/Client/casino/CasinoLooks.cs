using Quorvel.Client;

namespace Quorvel.Tests;

public class CasinoLooks() : Looks(
[
    new("casinoUI", "ready", game => Have(game, 100_000, 300)),
    new("casinoUI", "cannot pay", game => Have(game, 420, 1)),
    new("casinoUI", "free bets", game =>
    {
        Have(game, 100_000, 300);
        game.d.db["playerInfo"]["vip"].Set(("vipBetLeft", 3), ("vipNextRefresh", game.d.serverTime + 50_000_000));
    }),
    new("casinoUI", "highest stakes", game =>
    {
        Have(game, 8_000_000, 12_000);
        game.d.db["buildings"].SetField("barrackLv", 20);
    }),
    new("casinoUI", "small treasury, council helps", game =>
    {
        Have(game, 50_000, 300);
        game.d.db["playerInfo"]["money"].SetField("maxPoints", 60_000);
        game.d.db["buildings"].SetField("barrackLv", 20);
        Help(game);
    }),
    new("casinoUI", "full store", game =>
    {
        Have(game, 100_000, 300);
        game.d.db["playerInfo"]["timeSand"].SetField("curPoints", game.d.db.Long("playerInfo", "timeSand", "maxPoints"));
    }),
    new("casinoUI", "one prize", game => Have(game, 100_000, 300), game => Win(game, """[{"type":"money","amount":1234}]""")),
    new("casinoUI", "one scroll", game => Have(game, 100_000, 300), game => Win(game, """[{"type":"scroll","amount":1,"index":"scroll7"}]""")),
    new("casinoUI", "ten prizes", game => Have(game, 100_000, 300), game => Win(game, Ten)),
    new("casinoUI", "ten prizes, full stores", game =>
    {
        foreach (var resource in new[] { "money", "material", "timeSand", "civilizationRes" })
            game.d.db["playerInfo"][resource].SetField("curPoints", game.d.db.Long("playerInfo", resource, "maxPoints") - 100);
    }, game => Win(game, Ten)),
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
    }

    private static void Help(DataEngine game)
    {
        game.d.db["councils"]["current"]["policies"]["policy6"].Set(("status", 1), ("funcNum", 10));
        game.bm.updateResourceBuff();
    }

    /// <summary>All of them lie there.</summary>
    private static void Win(DataEngine game, string prizes)
    {
        game.d.db["bet"].SetField("prizes", new XSONObject(prizes));
        var casino = game.u.casinoUI.Get<CtlCasinoUI>();
        if (casino.rewards.Count == 1) casino.popupOneRewardUI();
        else casino.popupTenRewardsUI();
        for (var step = 0; step < 30; step++) game.Stage.Advance(Engine.Clock.LongestAdvance);
    }
}
