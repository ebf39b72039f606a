/*
 * Draws a strategy's card and a line for the strategy in progress. OnEnabled fills in what depends
 * on the key alone, while updateUI builds new StrategyTerms on each call and picks the panels from
 * them: cover, price, countdown or full. The card keeps no copy of the progress, so upgrade and
 * enlarge work out the state again when pressed instead of relying on what was last drawn.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A strategy: how well it is mastered, what its next step costs, or how long the current step still takes.</summary>
public class CtlStrategyItem : LiveView
{
    /// <summary>The strategy's key, which is also the name of its picture.</summary>
    public string strategyIndex;

    [Scene("strategyIcon")] public Image strategyIconImage;
    [Scene("strategyName")] public Text strategyNameText;
    [Scene("strategyDesc")] public Text strategyDescText;
    [Scene("strategyPower")] public Text strategyPowerText;
    [Scene("strategyPowerProcess")] public Image strategyPowerProcessImage;
    [Scene] public SceneObject upgradePanel, upgradingPanel, fullPanel, upgradeButton, coverUI, enlargeButton;
    [Scene] public Text busy;
    [Scene("resIcon")] public Image resIconImage;
    [Scene("resNumber")] public Text resNumberText;
    [Scene("resCheckSign")] public Image resCheckSignImage;
    [Scene("civResIcon")] public Image civResIconImage;
    [Scene("civResNumber")] public Text civResNumberText;
    [Scene("civResCheckSign")] public Image civResCheckSignImage;
    [Scene("upgradeTime")] public Text upgradeTimeText;
    [Scene("upgardeCountdown")] public Text upgardeCountdownText;
    [Scene("finishPrice")] public Text finishPriceText;
    [Scene("coverHint")] public Text coverHintText;

    public override void OnEnabled()
    {
        // The key must be set before the card is enabled, because updateUI doesn't refresh the
        // pictures, the name or the level on the cover.
        strategyIconImage.Sprite = u.getStrategyIcon(strategyIndex);
        strategyNameText.Value = u.getStrategyShowName(strategyIndex);
        resIconImage.Sprite = u.getResourceIcon("material");
        civResIconImage.Sprite = u.getResourceIcon("civilizationRes");
        coverHintText.Value = "Lv. " + new StrategyTerms(i, strategyIndex).bureauLv;
        base.OnEnabled();
    }

    public override void updateUI()
    {
        strategyDescText.Value = u.getStrategyDesc(strategyIndex);
        strategyPowerText.Value = u.getStrategyStrength(strategyIndex);
        // Built from Value, so it has to follow the line that sets it.
        strategyPowerText.Instead = i.lng.getText("StrategyPower") + " : " + strategyPowerText.Value;
        strategyPowerProcessImage.Fill = u.getStrategyStrengthProcess(strategyIndex);

        var terms = new StrategyTerms(i, strategyIndex);
        coverUI.Active = !terms.isOpen;
        // A running step outranks a full strategy: with isRunning and isFull both true, the
        // countdown shows and fullPanel stays hidden. The price panel needs all three to be false:
        // running, full and covered.
        upgradingPanel.Active = terms.isRunning;
        upgradePanel.Active = !terms.isRunning && !terms.isFull && !coverUI.Active;
        fullPanel.Active = !terms.isRunning && terms.isFull;
        var (free, pays) = (i.checkStrategyUpgradeVacancy(), terms.met);
        Object.Get<Panel>().ShowReady(upgradePanel.Active && free && pays);
        if (terms.isRunning)
        {
            u.showCountdown(upgardeCountdownText, i.getStrategyUpgradeCountdown(strategyIndex));
            finishPriceText.Value = u.getStrategyUpgradePrice(strategyIndex);
        }
        // A covered, running or full strategy leaves here, so the price, the buttons and the busy
        // line keep their last values until the price panel is shown again.
        if (!upgradePanel.Active) return;
        resNumberText.Value = u.getStrategyUpgradeMaterial(strategyIndex);
        resCheckSignImage.Sprite = u.getStrategyUpgradeMaterialCheckSign(strategyIndex);
        civResNumberText.Value = u.getStrategyUpgradeCivRes(strategyIndex);
        civResCheckSignImage.Sprite = u.getStrategyUpgradeCivResCheckSign(strategyIndex);
        // The L keeps the product in 64 bits even if seconds is an int: 2,592,000 seconds become
        // 2,592,000,000 milliseconds, above the int limit of 2,147,483,647.
        upgradeTimeText.Value = u.getReadableCountdownText(terms.seconds * 1000L);
        upgradeButton.Allow(pays && free);
        // Missing resources are shown in red, and buttons that can't be pressed are hidden.
        (upgradeButton.Active, enlargeButton.Active) = (pays && free, free && tooSmall is { } resource && new StoreRoom(i, resource).canGrow);
        // Another running upgrade outranks missing resources as the reason. A null from
        // getEarnedIn becomes an empty text, which hides the line below.
        busy.Value = !free ? i.lng.getText("OneAtATime") : u.getEarnedIn(("material", terms.material), ("civilizationRes", terms.civRes)) ?? "";
        busy.Object.Active = busy.Value != "";
        // Null has to be assigned too, or the number would stay red after the player has gathered
        // enough.
        resNumberText.Instead = terms.hasMaterial ? null : u.getRedText(resNumberText.Value);
        civResNumberText.Instead = terms.hasCivRes ? null : u.getRedText(civResNumberText.Value);
    }

    /// <summary>A resource whose store is too small for the price of the next step; null if there is none.</summary>
    private string tooSmall => new StrategyTerms(i, strategyIndex) is var terms && !new StoreRoom(i, "material").Holds(terms.material) ? "material"
        : !new StoreRoom(i, "civilizationRes").Holds(terms.civRes) ? "civilizationRes" : null;

    /// <summary>
    /// Material is tested first, so if both stores are too small, this enlarges the one for
    /// material.
    /// </summary>
    public virtual void enlarge() => u.enlargeStore(tooSmall);

    public virtual void upgrade()
    {
        // The order matters: upgradeStrategy starts the step, so it may run only after both checks
        // pass. Its own result then decides which message appears.
        var started = new StrategyTerms(i, strategyIndex).isOpen && i.checkStrategyUpgradeVacancy() && i.upgradeStrategy(strategyIndex);
        u.toast(i.lng.getText(started ? "StrategyUpgrading" : "StrategyCantUpgrade!"), started ? "green" : "red");
    }

    /// <summary>Offers to finish the step for gems.</summary>
    public virtual void finishNow() => i.gemRequestFinishStrategyUpgrading(strategyIndex, i.lng.getText("GemRequestStrategy"));
}

/// <summary>All strategies, and above them the one that is being upgraded. The others can't be upgraded until it is finished.</summary>
public class CtlStrategyUI : LiveView
{
    [Scene] public Text growing;

    public override void updateUI()
    {
        // Looked up on each update, so the line follows when a different strategy is started.
        var name = i.getStrategyUpgradingIndex();
        u.showCountdown(growing, i.getStrategyUpgradeCountdown(name), u.getStrategyUpgradeCountdownWithName(name));
    }
}
