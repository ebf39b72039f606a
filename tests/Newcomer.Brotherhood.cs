using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// The newcomer's brotherhood. He joins one or founds his own, gives it part of his stores, and fights in its wars. If he is its president, he also
/// spends its funds.
/// </summary>
public sealed partial class Newcomer
{
    /// <summary>Whether he founds a brotherhood instead of joining one.</summary>
    public bool Founds { get; init; }

    /// <summary>
    /// How much of each store he gives to his brotherhood, in percent. If a store is rather full, he gives everything in it, because it will be full
    /// again when he comes back.
    /// </summary>
    public int Generosity { get; init; } = 20;

    /// <summary>The record of his brotherhood, or null.</summary>
    public XSONObject Brotherhood => db.At("brotherhood") is { IsObject: true, Count: > 0 } own ? own : null;

    public int WarsWon => Brotherhood.At("warReports")?.list.Count(static report => report.Int("warResult") == 1) ?? 0;

    /// <summary>Whether his brotherhood has a bonus that he gets only after he has upgraded his foreign ministry.</summary>
    private bool AwaitsMinistry => Brotherhood?.At("memberBuff") is { } bonuses
        && bonuses.keys.Any(id => bonuses.Int(id, "curLv") > 0 && bonuses.Int(id, "unlockForeignMinistryLv") > Level("foreignMinistry"));

    private double nextGift;

    private string Befriend()
    {
        if (isCounted || db.Int("buildings", Building.counter("ForeignMinistry", "Lv")) < 1) return null;
        return Brotherhood is null ? Join() : Lead() ?? SpendCoins() ?? Give() ?? War();
    }

    /// <summary>
    /// Founds a brotherhood, or joins the one in his nation that has the fewest glory medals, where the other members are likely to be beginners, too.
    /// </summary>
    private string Join()
    {
        if (Founds)
        {
            if (Stock("material") < 2L * game.getBrotherhoodCreatePrice()) return null;
            game.createBrotherhood("Oak", "bro1", game.getPlayerNation(), "");
        }
        else
        {
            client.UI.ctlBroJoinUI.brotherhoodData = null;
            game.brotherhoodGetList();
            client.Until(() => client.UI.ctlBroJoinUI.brotherhoodData is not null, 30);
            game.r.applyBrotherhood(Row.Of(("ubid", client.UI.ctlBroJoinUI.brotherhoodData.list.MinBy(static own => own.Long("gloryMedals")).Text("ubid"))));
        }
        client.Until(() => Brotherhood is not null, 60);
        return Founds ? "founds a brotherhood" : "joins " + Brotherhood.Text("brotherhoodName");
    }

    /// <summary>
    /// With the coins that his gifts have earned, he buys money or material, whichever he has less of. If he has enough of both, he buys gems just
    /// before he quits the game.
    /// </summary>
    private string SpendCoins()
    {
        var scarce = isFuller("money", "material") ? "material" : "money";
        if (Fullness(scarce) < 0.5 && game.buyPackage("brotherhood", scarce + "Pkg")) return "spends coins on " + scarce;
        if (!isLeaving || !game.buyPackage("brotherhood", "gemPkg")) return null;
        while (game.buyPackage("brotherhood", "gemPkg")) { }
        return "spends coins on gems";
    }

    private string Give()
    {
        if (Minute < nextGift) return null;
        var gift = new XSONObject("""{"resource":{},"scroll":{},"compoundScroll":{},"item":{}}""");
        foreach (var name in Names.Resources) gift["resource"].SetField(name, Stock(name) * share(name) / 100);
        if (!isLeaving && !IsAskedFor(gift)) return null;
        nextGift = Minute + 60;
        game.donateToBrotherhood(gift);
        return "gives part of his stores";

        int share(string name) => name == "civilizationRes" && (!isLeaving || IsSavingForLesson) ? 0 : Fullness(name) > 0.6 ? 100 : Generosity;
    }

    /// <summary>
    /// Whether there is a reason to give now, although he isn't about to quit the game. If he has planned when to quit, he waits until then. Otherwise,
    /// he gives once to complete a quest, and later whenever the gift earns enough coins to complete the daily task.
    /// </summary>
    private bool IsAskedFor(XSONObject gift) => double.IsPositiveInfinity(end)
        && (IsNew("gives") || new DailyTaskTerms(game, "task9") is { isClaimable: false, isRewarded: false } coins && new GiftWorth(game, gift).Coins >= coins.target - coins.current);

    private string War()
    {
        if (!game.isBrotherhoodInWar() || !game.checkBroWarChance() || !CanFight) return null;
        var army = game.getCurrentUnitTotalValue();
        if (army <= 1.2 * tooSmall.GetValueOrDefault("broWar")) return null;
        var screen = client.UI.ctlBattleUI;
        game.broMemberSearchBattle();
        client.Until(() => client.Shows("battleUI") && screen.mode == "broWar" && screen.oppID != "", 30);
        var best = game.broMatchList.keys.Where(id => game.broMatchList[id].HasField("units")).MinBy(id => game.calcArmyValue(game.broMatchList[id]));
        if (game.calcArmyValue(game.broMatchList[best]) > 0.85 * skill * army)
        {
            tooSmall["broWar"] = army;
            screen.resetOppID();
            client.UI.unsetPopupUI();
            return null;
        }
        screen.oppID = best;
        screen.OnAttackPointerDown();
        client.Advance(BattleTime, Clock.LongestAdvance);
        tooSmall["broWar"] = 0;
        return $"fights (war): {game.getAllAttackReports().list[^1].Int("stars")} stars, army {game.getCurrentUnitTotalValue() - army:+0;-0}";
    }

    /// <summary>
    /// As the president, he accepts all applicants, looks for wars, and spends the funds on the barracks and on bonuses for all members.
    /// </summary>
    private string Lead()
    {
        if (!game.isPresident()) return null;
        if (Brotherhood["applicants"].keys is [var applicant, ..])
        {
            game.r.acceptMember(Row.Of(("applicantID", applicant)));
            // Meanwhile, he may have joined another brotherhood.
            client.Until(() => !Brotherhood["applicants"].HasField(applicant), 30);
            return "accepts a member";
        }
        if (game.getBroMemberCount() > 5 && game.getBrotherhoodWarStatus() == 0 && isLeaving)
        {
            game.r.getRandomBrotherhoodMatch();
            client.Until(() => game.getBrotherhoodWarStatus() != 0, 30);
            return "looks for a war";
        }
        var level = game.getBroBarrackLv();
        if (!client.UI.isBroBarrackMaxLv() && game.getBroBarrackUpgradeBrotherhoodLv() <= game.getBrotherhoodLv()
            && game.getBroBarrackUpgradeMaterial() <= game.getBrotherhoodMaterial() && game.getBroBarrackUpgradeTimeSand() <= game.getBrotherhoodTimeSand())
        {
            game.upgradeBroBarrack();
            if (game.getBroBarrackLv() > level) return "upgrades the brotherhood's barrack to " + game.getBroBarrackLv();
        }
        // The barracks cost no money, so all the money goes into bonuses.
        var buffs = game.getAllBroMemberBuffs();
        return buffs.keys.FirstOrDefault(index => buffs.Int(index, "resType") == 0 && game.broUpgradeBuff(index)) is { } raised ? "raises the brotherhood's bonus " + raised : null;
    }
}
