using Quorvel.Client;

namespace Quorvel.Tests;

public class ResearchLooks() : Looks(
[
    new("civilizationUI", "new city", game => Show(game, 1, known: 0, lab: 1)),
    new("civilizationUI", "open", game => Show(game, 7, known: 6)),
    new("civilizationUI", "learning", game => Show(game, 7, known: 6).Set(("upgrading", true), ("upgradeUntil", game.d.serverTime + 1_000_000))),
    new("civilizationUI", "learned", game => Show(game, 6, known: 6)),
    new("civilizationUI", "locked", game => Show(game, 21, known: 6)),
    new("civilizationUI", "all learned", game => Show(game, 37, known: 37, lab: 20)),
])
{
    private static XSONObject Show(DataEngine game, int number, int known, int lab = 4)
    {
        game.d.db["buildings"].SetField("evolutionLabLv", lab);
        var records = game.d.db["civilizations"];
        for (var at = 1; at <= 37; at++) records["civilization" + at].Set(("unlocked", at <= known + 2 ? 1 : 0), ("curStat", at <= known ? 1 : 0), ("upgrading", false));
        game.u.ctlCivilizationUI.activeIndex = number.ToString();
        return records["civilization" + number];
    }
}
