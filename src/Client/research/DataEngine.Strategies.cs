namespace Quorvel.Client;

/// <summary>Ten strategies help in battles. Each is raised in steps, which cost material, civilization points and time.</summary>
public partial class DataEngine
{
    /// <summary>The strength that a strategy has in battles: the player's own part and his brotherhood's.</summary>
    public virtual int getStrategyStrength(string strategyIndex) => d.db.Int("strategies", strategyIndex, "strength");
    public virtual int getStrategyRawStrength(string strategyIndex) => new StrategyTerms(this, strategyIndex).strength;
    public virtual int getStrategyMaxStrength(string strategyIndex) => new StrategyTerms(this, strategyIndex).most;
    public virtual bool isStrategyMaxStrength(string strategyIndex) => new StrategyTerms(this, strategyIndex).isFull;

    public virtual int getStrategyUpgradeMaterial(string strategyIndex) => new StrategyTerms(this, strategyIndex).material;
    public virtual bool checkStrategyUpgradeMaterial(string strategyIndex) => new StrategyTerms(this, strategyIndex).hasMaterial;
    public virtual int getStrategyUpgradeCivRes(string strategyIndex) => new StrategyTerms(this, strategyIndex).civRes;
    public virtual bool checkStrategyUpgradeCivRes(string strategyIndex) => new StrategyTerms(this, strategyIndex).hasCivRes;

    /// <summary>Seconds that the next step takes.</summary>
    public virtual int getStrategyUpgradeTime(string strategyIndex) => new StrategyTerms(this, strategyIndex).seconds;

    public virtual bool isStrategyUpgrading(string strategyIndex) => d.db.Flag("strategies", strategyIndex, "upgrading");

    /// <summary>Milliseconds until the step is done.</summary>
    public virtual long getStrategyUpgradeCountdown(string strategyIndex) =>
        isStrategyUpgrading(strategyIndex) ? Math.Max(0, d.db.Long("strategies", strategyIndex, "upgradeUntil") - d.serverTime) : 0;

    /// <summary>The share of the step that is done, from 0 to 1; 1 if no step is under way.</summary>
    public virtual float getStrategyUpgradeProcess(string strategyIndex) =>
        isStrategyUpgrading(strategyIndex) && getStrategyUpgradeTime(strategyIndex) is > 0 and var seconds ? 1 - getStrategyUpgradeCountdown(strategyIndex) / (seconds * 1000f) : 1;

    /// <summary>Pays for the next step and begins it. The screen makes sure that only one strategy is raised at a time.</summary>
    public virtual bool upgradeStrategy(string strategyIndex)
    {
        var terms = new StrategyTerms(this, strategyIndex);
        if (!terms.met) return false;
        lock (Database.gate)
        {
            d.db["strategies"][strategyIndex].Set(("upgrading", true), ("upgradeUntil", d.serverTime + terms.seconds * 1000L));
            decMaterial(terms.material);
            decCivilizationRes(terms.civRes);
        }
        analysisEvent("UpgradeStrategy" + strategyIndex, "Upgrade", "Material", terms.material);
        analysisEvent("UpgradeStrategy" + strategyIndex, "Upgrade", "CivRes", terms.civRes);
        syncLocalDB();
        sync.setStrategy();
        return true;
    }

    /// <summary>Whether no strategy is being raised.</summary>
    public virtual bool checkStrategyUpgradeVacancy() => getStrategyUpgradingIndex() == "";

    /// <summary>The strategy that is being raised; the last one if there are several, and empty if there is none.</summary>
    public virtual string getStrategyUpgradingIndex()
    {
        var (strategies, growing) = (d.db.At("strategies"), "");
        if (strategies is null) return growing;
        foreach (var name in strategies.keys)
            if (strategies.Flag(name, "upgrading")) growing = name;
        return growing;
    }

    /// <summary>Called in each frame. Makes a strategy stronger when its step is done, in time for the very next battle.</summary>
    public virtual void checkStrategyUpgrade()
    {
        if (d.db.At("strategies") is not { } strategies) return;
        foreach (var name in strategies.keys)
            if (strategies.Flag(name, "upgrading") && d.serverTime >= strategies.Long(name, "upgradeUntil")) raise(name, strategies[name]);
    }

    private void raise(string name, XSONObject strategy)
    {
        lock (Database.gate)
        {
            strategy.Set(("upgrading", false), ("upgradeUntil", 0));
            strategy["raw"].IncNumber(new StrategyTerms(this, name).step);
            bm?.updateStrategies();
        }
        syncLocalDB();
        tellStrategies();
        updateQuests();
        u?.tellStrategyRaised(name);
    }
}
