using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>The rewards that the newcomer takes, and what he spends gems on.</summary>
public sealed partial class Newcomer
{
    /// <summary>With more gems than this, he spends them on smaller things, too.</summary>
    private const int Plenty = 500;

    /// <summary>The minute in which he will look for rewards again.</summary>
    private double nextLook = 1;

    private string Collect()
    {
        if (isCounted || Minute < nextLook) return null;
        nextLook = Minute + 3;
        var found = string.Join(", ", new[]
        {
            From("quests", ClaimQuests), From("the day's rewards", ClaimDay), From("missions", ClaimMissions), From("mail", ClaimMail), From("the arena", ClaimArena), From("honor", ClaimHonor),
            From("tributes", PayTribute), Print(), Activate(),
        }.OfType<string>());
        return found == "" ? null : "collects " + found;
    }

    private string From(string source, Func<string> claim)
    {
        var (before, began) = (Goods, game.d.serverTime);
        var claimed = claim();
        if (claimed is not null) Note(source, before, began);
        return claimed;
    }

    private string ClaimQuests()
    {
        var done = game.getAvaiableQuests().Count(game.isQuestFinished);
        if (done == 0) return null;
        game.tk.getAllRewards();
        return $"{done} quests";
    }

    private string ClaimDay()
    {
        var count = game.isDailyRewardReady() ? 1 : 0;
        game.getDailyRewards();
        count += DataEngine.DailyTasks.Count(game.claimDailyTask);
        for (; game.isPvPRewardReady(); count++)
        {
            game.claimPvPRewards();
            client.UI.ctlRewardUI.close();
        }
        return count > 0 ? $"{count} rewards of the day" : null;
    }

    private string ClaimMissions()
    {
        var reached = new[] { 4, 8, 14 }.Where(game.isMissionClaimable).ToList();
        reached.ForEach(game.claimMissionRewards);
        return reached.Count > 0 ? $"{reached.Count} missions" : null;
    }

    private string ClaimHonor()
    {
        if (!game.isHonorRewardsReady() || !game.playerHonorRankReceived) return null;
        game.getHonorRewards();
        client.UI.ctlRewardUI.close();
        return "the reward for honor";
    }

    private string ClaimMail()
    {
        if (!game.getAllMessages().list.Any(waits)) return null;
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(0.1);
        foreach (var row in client.UI.ctlMessageUI.messageItemList.Where(row => row.Object.Active && waits(game.getMessageByIndex(row.index))).ToList())
        {
            row.claimRewards();
            // He accepts that he loses what his stores can't hold.
            if (client.Shows("roomUI")) client.UI.ctlRoomUI.confirm();
        }
        client.UI.unsetPopupUI();
        return "mail";

        static bool waits(XSONObject message) => message.At("rewards") is { Count: > 0 } && !message.Flag("rewardClaimed");
    }

    private string Print()
    {
        var banks = client.UI.buildingUIRoot.Children.Select(item => item.Get<Bank>()).Count(bank => bank is { b: true } && bank.print());
        return banks > 0 ? $"{banks} banks print" : null;
    }

    /// <summary>
    /// Spends gems to grow faster: on the palace, on material for a scroll that he needs before he can upgrade the barracks, or on finishing buildings.
    /// </summary>
    private string SpendGems()
    {
        if (isCounted) return null;
        if (LiftPalace() is { } lifted) return lifted;
        if (AwaitedScroll() is { } scroll)
        {
            game.gemRequestBuyScrollMaterial("scroll", scroll);
            if (game.doGemUsage() && Activate() is { } learned) return "buys material for " + learned;
            game.gemUsageUI.Active = false;
            // Until he can afford this material, he spends gems on other things only if he has plenty.
            if (player.Int("gem") < Plenty) return null;
        }
        var work = db["buildings"].list.Where(record => record.Flag("upgrading") && (record.Text("type") is "Palace" or "Barrack" or "EvolutionLab" || player.Int("gem") > Plenty))
            .OrderBy(record => record.Long("upgradeUntil")).FirstOrDefault(record => game.calcTimeToGem(record.Long("upgradeUntil") - game.d.serverTime) is > 2 and var price && price <= player.Int("gem"));
        if (work is null) return null;
        game.gemRequestFinishBuilding("finishBuilding", db["buildings"].keys.First(id => db["buildings"][id] == work), "");
        return game.doGemUsage() ? $"finishes {work.Text("type")} {work.Int("lv") + 1} with gems" : null;
    }

    /// <summary>
    /// Shortly before he quits the game, he spends spare gems on refilling the warehouses if he could still upgrade a building but has little material.
    /// </summary>
    private string Refill()
    {
        if (isCounted || !isLeaving || player.Int("gem") <= Plenty || game.getBuildingUpgradeQuota() <= 0 || Fullness("material") >= 0.5) return null;
        game.gemRequestBuyResource("refillResource", "material", game.getShopItemGoodNr("resource", "materialLarge", false), "");
        if (game.doGemUsage()) return "refills the warehouses";
        game.gemUsageUI.Active = false;
        return null;
    }

    /// <summary>
    /// If some soldiers need more stars before he can upgrade the barracks, he spends spare gems on finishing a scroll from which these soldiers are
    /// learning.
    /// </summary>
    private string HurryScroll()
    {
        if (isCounted || player.Int("gem") < Plenty || AwaitedSoldiers is not { } soldiers) return null;
        var scroll = db["Scrolls"].keys.Where(id => db["Scrolls"][id].Text("unlockUnit") == soldiers && game.isScrollActivating("scroll", id)).MinBy(id => game.getScrollActivateCountdown("scroll", id));
        if (scroll is null) return null;
        game.gemRequestFinishScrollActivate("scroll", scroll);
        if (game.doGemUsage()) return "hurries a scroll";
        game.gemUsageUI.Active = false;
        return null;
    }

    /// <summary>Buys the next package for the palace when it costs no more than a quarter of his gems.</summary>
    private string LiftPalace()
    {
        foreach (var package in new[] { "PalacePkgLv5", "PalacePkgLv7", "PalacePkgLv9" })
        {
            var terms = new ShopTerms(game, "playerItemV2", package);
            if (terms.isUseful) return 4 * terms.price <= player.Int("gem") && game.buyPackage("playerItemV2", package) ? "lifts the palace to " + Level("palace") : null;
        }
        return null;
    }
}
