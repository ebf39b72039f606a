using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The casino: what each bet costs, and the prizes of the last one.</summary>
public class CtlCasinoUI : LiveView
{
    private static readonly string[] stored = ["material", "timeSand", "civilizationRes", "money"];

    [Scene] public Text goldHeld, gemHeld, goldOncePrice, goldTenTimesPrice, gemOncePrice, gemTenTimesPrice;
    [Scene] public Text goldOnceChance, goldTenTimesChance, gemOnceChance, gemTenTimesChance, vipBetChance;
    [Scene] public SceneObject goldOnceBtn, goldTenTimesBtn, gemOnceBtn, gemTenTimesBtn;
    [Scene] public ReasonSign goldOnceReason, goldTenTimesReason, gemOnceReason, gemTenTimesReason;
    [Scene] public SceneObject vipBetBtn;
    [Scene] public Text vipBetTitle;

    /// <summary>Says how much the council adds to the resources that the player wins.</summary>
    [Scene] public SceneObject casinoBuff;
    [Scene] public Text casinoBuffDesc;

    [Scene] public Text hint;
    [Scene] public StoreHint storeHint;
    [Scene] public Animator goldWheel, gemWheel;
    [Scene("oneRewardUI")] public CtlCasinoRewardUI oneReward;
    [Scene("tenRewardsUI")] public CtlCasinoRewardUI tenRewards;

    public SceneObject oneRewardUI => oneReward.Object;
    public SceneObject tenRewardsUI => tenRewards.Object;

    public int palaceLv;
    public long goldOnce, goldTenTimes, gemOnce, gemTenTimes, currentGold, currentGem;

    /// <summary>The prizes of the last bet, until the player has taken them.</summary>
    public XSONObject rewards => i.openPrizes;

    /// <summary>What the last bet cost. A price in gems is converted to gold.</summary>
    internal long staked;

    private (long, long, long, long, long, long) shown;

    public override void OnEnabled()
    {
        shown = default;
        updateVIPBet();
        tellChance(goldOnceChance, goldOnceBtn);
        tellChance(goldTenTimesChance, goldTenTimesBtn);
        tellChance(gemOnceChance, gemOnceBtn);
        tellChance(gemTenTimesChance, gemTenTimesBtn);
        tellChance(vipBetChance, vipBetBtn);
        updateUI();
        goldWheel.Play("Spin");
        gemWheel.Play("Spin");

        void tellChance(Text label, SceneObject button) => label.Value = i.lng.getText("BetChance").Replace("[1]", button.Get<BtnBet>().thingsPercent + "%");
    }

    /// <summary>The player gets his prizes even if another screen has replaced the casino.</summary>
    public override void OnDisabled() => claimRewards();

    /// <summary>As long as the player has free bets, the button for them replaces the one for ten bets with gems.</summary>
    public virtual void updateVIPBet()
    {
        i.refreshVIPBet();
        var left = i.getVIPBetLeft();
        gemTenTimesBtn.Active = left < 1;
        vipBetBtn.Active = left >= 1;
        if (left >= 1) vipBetTitle.Value = i.lng.getText("FREE") + " " + left;
    }

    public virtual void updateVars()
    {
        var (gold, gems) = (new BetTerms(i, isGem: false, 1), new BetTerms(i, isGem: true, 1));
        (palaceLv, currentGold, currentGem) = (gold.level, gold.held, gems.held);
        (goldOnce, goldTenTimes) = (gold.price, new BetTerms(i, isGem: false, 10).price);
        (gemOnce, gemTenTimes) = (gems.price, new BetTerms(i, isGem: true, 10).price);
    }

    public override void updateUI()
    {
        updateVars();
        showPrices();
        casinoBuff.Active = i.bm.getCasinoBuff() != 0;
        if (casinoBuff.Active) casinoBuffDesc.Value = u.getCouncilCasinoBuffDesc();
        // Warns of a price that is higher than the store can hold. Otherwise, warns of a full store, because prizes would be lost.
        if (!storeHint.ShowPrices(("money", goldOnce), ("money", goldTenTimes)) && Array.Find(stored, isFull) is { } full) storeHint.Show(full, tellsFull: true);
        hint.Object.Active = !casinoBuff.Active && !storeHint.Object.Active;

        bool isFull(string resource) => new StoreRoom(i, resource).free == 0;
    }

    private void showPrices()
    {
        var now = (goldOnce, goldTenTimes, gemOnce, gemTenTimes, currentGold, currentGem);
        if (now == shown) return;
        shown = now;
        (goldHeld.Value, gemHeld.Value) = (currentGold.ToString(), currentGem.ToString());
        show(goldOnceBtn, goldOncePrice, goldOnceReason, "money", goldOnce, currentGold);
        show(goldTenTimesBtn, goldTenTimesPrice, goldTenTimesReason, "money", goldTenTimes, currentGold);
        show(gemOnceBtn, gemOncePrice, gemOnceReason, "gem", gemOnce, currentGem);
        show(gemTenTimesBtn, gemTenTimesPrice, gemTenTimesReason, "gem", gemTenTimes, currentGem);

        static void show(SceneObject button, Text label, ReasonSign reason, string resource, long price, long held)
        {
            label.Value = price.ToString();
            button.Allow(held >= price);
            button.Get<Button>().ShowReady(held >= price);
            reason.SayLack(resource, price);
        }
    }

    public virtual void popupOneRewardUI() => oneRewardUI.Active = true;
    public virtual void popupTenRewardsUI() => tenRewardsUI.Active = true;

    /// <summary>Gives the player the prizes of the last bet. Called when he closes the window with the prizes, or opens another screen.</summary>
    public virtual void claimRewards()
    {
        // During a log-out, the screens close after the player's data has been removed.
        if (i?.d?.db is null || rewards is null) return;
        var won = i.claimPrizes().list.Where(static prize => prize.Text("type") is "money" or "material").Sum(static prize => prize.Long("amount"));
        if ((oneReward.Close() || tenRewards.Close()) && staked > 0 && won > staked) u.celebrate(i.lng.getText("BetWon"), "btnCasino", "success");
    }
}
