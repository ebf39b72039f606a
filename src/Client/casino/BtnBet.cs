namespace Quorvel.Client;

/// <summary>The button for one of the casino's bets. A bet's stake and its prizes are always saved together.</summary>
public partial class BtnBet : GameBehaviour, Engine.IPointerDown
{
    [Engine.Scene("casinoUI")] public CtlCasinoUI ctlCasinoUI;

    public bool isGoldBetOnce, isGoldBetTenTimes, isGemBetOnce, isGemBetTenTimes, isVIPBet;

    /// <summary>The level of the stakes at the last bet. The next fields hold the price of each bet, and what the player had before he paid.</summary>
    public int palaceLv;
    public long goldOnce, goldTenTimes, gemOnce, gemTenTimes, currentGold, currentGem;

    /// <summary>What the last bet cost. A price in gems is converted to gold.</summary>
    private long staked;

    public virtual void OnPointerDown(Engine.PointerEvent pointer)
    {
        // In the game's very first moments, the scrolls and items that can be won aren't known yet.
        if (!i.itemCacheBuilt) return;
        if (isGoldBetOnce) show(goldBetOnce(), "GoldBetOnce", ctlCasinoUI.popupOneRewardUI);
        if (isGoldBetTenTimes) show(goldBetTenTimes(), "GoldBetTenTimes", ctlCasinoUI.popupTenRewardsUI);
        if (isGemBetOnce) show(gemBetOnce(), "GemBetOnce", ctlCasinoUI.popupOneRewardUI);
        if (isGemBetTenTimes) show(gemBetTenTimes(), "GemBetTenTimes", ctlCasinoUI.popupTenRewardsUI);
        if (isVIPBet) show(vipBet(), "VIPBetUse", ctlCasinoUI.popupTenRewardsUI);
    }

    // Each bet returns its prizes. If the player can't pay, it returns null and changes nothing.
    public virtual XSONObject goldBetOnce() => bet(isGem: false, 1, goldOdds);
    public virtual XSONObject goldBetTenTimes() => bet(isGem: false, 10, goldTenOdds);
    public virtual XSONObject gemBetOnce() => bet(isGem: true, 1, gemOdds);
    public virtual XSONObject gemBetTenTimes() => bet(isGem: true, 10, gemTenOdds);

    /// <summary>
    /// Uses a free bet, if there is one. Its ten draws are like those of a bet with gems, but they cost nothing, and they don't change how lucky the
    /// player's next bets are.
    /// </summary>
    public virtual XSONObject vipBet()
    {
        if (i.getVIPBetLeft() < 1) return null;
        var prizes = drawAll(10, gemTenOdds, worthOf(readTerms(isGem: true, 10)), counts: false);
        staked = 0;
        i.notePrizes(prizes);
        i.useVIPBet();
        return prizes;
    }

    private XSONObject bet(bool isGem, int times, in Odds odds)
    {
        var terms = readTerms(isGem, times);
        if (!terms.isPayable) return null;
        var price = terms.price;
        var prizes = drawAll(times, odds, worthOf(terms), counts: true);
        if (isGem) i.incGem(-price);
        else player["money"]["curPoints"].IncNumber(-price);
        staked = worthOf(terms) * price / terms.stake;
        i.notePrizes(prizes);
        report(isGem, times, price, prizes);
        return prizes;
    }

    private BetTerms readTerms(bool isGem, int times)
    {
        var (once, ten) = (new BetTerms(i, isGem, 1), new BetTerms(i, isGem, 10));
        palaceLv = once.level;
        if (isGem) (gemOnce, gemTenTimes, currentGem) = (once.price, ten.price, once.held);
        else (goldOnce, goldTenTimes, currentGold) = (once.price, ten.price, once.held);
        return times == 1 ? once : ten;
    }

    /// <summary>
    /// Sends the stake and the prizes to the server together, so that a player who changes to another device never finds one without the other.
    /// </summary>
    private void report(bool isGem, int times, long price, XSONObject prizes)
    {
        var key = Guid.NewGuid().ToString();
        i.ramSynckeys.SetField(key, i.d.serverTime);
        var reduction = isGem ? Row.Of(("usedGem", price)) : Row.Of(("resource", Row.Of(("money", price))));
        i.r.uploadSyncData(Row.Of(("syncKey", key), ("reduceData", reduction), ("prizes", prizes.ToBSONObject())));
        if (isGem) i.analysisEvent(times == 1 ? "gemBetOnce" : "gemBetTen", "", "", -price);
        i.miss.bet(isGem ? "gem" : "gold", times);
        i.setDailyTaskNumber(isGem ? "task17" : "task16", 1);
        i.sync.setBet();
    }

    private void show(XSONObject prizes, string category, Action popup)
    {
        if (prizes is null) return;
        ctlCasinoUI.staked = staked;
        if (isVIPBet) ctlCasinoUI.updateVIPBet();
        popup();
        i.analysisEvent(category, "", "", 1);
    }
}
