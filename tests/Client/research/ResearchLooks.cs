/*
 * Lists the views of the screens for civilizations and for strategies and magic, each with the
 * database state it needs. Show prepares the civilizations and returns the record of the selected
 * one, and Plan prepares the strategies and returns them all. A view can then change what it got,
 * for example to let a research run. A second step, where there is one, presses a card or a tab.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class ResearchLooks() : Looks(
[
    new("civilizationUI", "new city", game => Show(game, 1, known: 0, lab: 1)),
    new("civilizationUI", "open", game => Show(game, 7, known: 6)),
    new("civilizationUI", "saving", game =>
    {
        Show(game, 7, known: 6);
        game.d.db["playerInfo"]["civilizationRes"].SetField("curPoints", 12);
    }),
    new("civilizationUI", "learning", game => Show(game, 7, known: 6).Set(("upgrading", true), ("upgradeUntil", game.d.serverTime + 1_000_000))),
    new("civilizationUI", "learned", game => Show(game, 7, known: 6), game => game.Press("civilizationUI/civilization2")),
    new("civilizationUI", "locked", game => Show(game, 21, known: 6)),
    new("civilizationUI", "all learned", game => Show(game, 37, known: 37, lab: 20)),
    new("researchUI", "new bureau", game => Plan(game, 1)),
    new("researchUI", "growing", game => Plan(game, 6, 120).At("WaterFlank").Set(("upgrading", true), ("upgradeUntil", game.d.serverTime + 3_200_000))),
    new("researchUI", "mastered", game => Plan(game, 10, 500)),
    new("researchUI", "saving", game =>
    {
        Plan(game, 6, 20);
        game.d.db["playerInfo"]["material"].SetField("curPoints", 10);
    }),
    new("researchUI", "poor", game =>
    {
        Plan(game, 10, 300);
        game.d.db["playerInfo"]["material"].SetField("curPoints", 10);
    }),
    new("researchUI", "magic", game => game.d.db["playerInfo"].SetField("gem", 1234), game => game.Press("researchUI/magicTab")),
    new("researchUI", "magic works", game =>
    {
        game.d.db["playerInfo"].SetField("gem", 99);
        game.d.db["playerInfo"]["timeSand"].SetField("doubleUntil", game.d.serverTime + 14_000_000);
        foreach (var magic in Names.Magics) game.d.db["buff"][magic].Set(("valid", 1), ("until", game.d.serverTime + 1_500_000));
    }, game => game.Press("researchUI/magicTab")),
])
{
    // Gives all strategies the same "raw" value, so a view that needs one to differ changes it in
    // the returned object.
    private static XSONObject Plan(DataEngine game, int bureau, int strength = 0)
    {
        game.d.db["buildings"].SetField("intelligenceLv", bureau);
        foreach (var name in Names.Strategies) game.d.db["strategies"][name].SetField("raw", strength);
        return game.d.db["strategies"];
    }

    // The first "known" civilizations are learned and the next two are unlocked. With 6, that
    // makes 1 to 6 learned, 7 and 8 open, and 9 to 37 locked, which is why 21 serves as the locked
    // one. All records are reset to not upgrading, so a view must start a research after this
    // call.
    private static XSONObject Show(DataEngine game, int number, int known, int lab = 4)
    {
        game.d.db["buildings"].SetField("evolutionLabLv", lab);
        var records = game.d.db["civilizations"];
        for (var at = 1; at <= 37; at++) records["civilization" + at].Set(("unlocked", at <= known + 2 ? 1 : 0), ("curStat", at <= known ? 1 : 0), ("upgrading", false));
        game.u.ctlCivilizationUI.activeIndex = number.ToString();
        return records["civilization" + number];
    }
}
