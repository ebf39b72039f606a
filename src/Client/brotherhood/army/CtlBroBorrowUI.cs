using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>The soldiers that the brotherhood lends. A member can borrow one type at a time, and fill only a fixed share of his camps with them.</summary>
public class CtlBroBorrowUI : BrotherhoodView
{
    private static readonly SKColorF Fits = new(0.23f, 0.23f, 0.23f), TooMany = new(0.8f, 0.23f, 0.23f);

    /// <summary>What the player has chosen: "unitType", "borrowAmount" and "borrowPopulation".</summary>
    public XSONObject borrowData;

    /// <summary>How many more places in the camps may be filled with borrowed soldiers.</summary>
    public int maxPopulation;

    public string maxPopulationStr = "";

    [Scene] public Text borrowHint, populationNumber;
    [Scene] public Image populationCheckSign;
    [Scene] public List<CtlBroBorrowUnit> units;
    [Scene("broLoansUI")] public SceneObject historyUI;
    [Scene] public SceneObject borrowBtn;
    [Scene] public ReasonSign borrowReason;

    public override void OnEnabled()
    {
        borrowHint.Value = i.lng.getText("BorrowHint").Replace("[1]", u.getGreenText(i.d.db.Int("gameSettings", "broControl", "borrowRatio").ToString()));
        choose("", 0, 0);
        base.OnEnabled();
    }

    public override void OnDisabled() => historyUI.Active = false;

    /// <summary>
    /// Other members can borrow soldiers while the screen is open. If too few are left for the player's choice, the choice is reduced.
    /// </summary>
    public override void updateUI()
    {
        if (!hasNews) return;
        maxPopulation = i.getMaxBorrowPopulation();
        maxPopulationStr = u.getNumberText(maxPopulation);
        foreach (var unit in units) unit.updateUI();
        showPopulation();
    }

    /// <summary>Sets the sliders of all other types back to zero.</summary>
    public virtual void resetOtherSlider(string unitType)
    {
        foreach (var unit in units) unit.resetSlider(unitType);
    }

    public virtual void borrow()
    {
        var (type, amount, population) = (borrowData.Text("unitType"), borrowData.Int("borrowAmount"), borrowData.Int("borrowPopulation"));
        if (type == "") return;
        i.borrowBroUnits(type, amount, population);
        Object.Active = false;
    }

    public virtual void showHistory() => historyUI.Active = true;

    internal void choose(string unitType, int amount, int population)
    {
        borrowData = XSONObject.obj.With(("unitType", unitType), ("borrowAmount", amount), ("borrowPopulation", population));
        resetOtherSlider(unitType);
        showPopulation();
    }

    private void showPopulation()
    {
        var fits = borrowData.Int("borrowPopulation") <= maxPopulation;
        populationNumber.Value = u.getNumberText(borrowData.Int("borrowPopulation")) + "/" + maxPopulationStr;
        populationNumber.Color = fits ? Fits : TooMany;
        populationCheckSign.ShowMet(fits);
        var chosen = borrowData.Int("borrowAmount") > 0;
        borrowBtn.Allow(chosen);
        borrowReason.Say(chosen ? null : i.lng.getText(
            units.Exists(unit => unit.maxBorrowAmount > 0) ? "TrainWhom" : units.Exists(unit => unit.maxBroAmount > 0) ? "BorrowNoRoom" : "BorrowNobody"));
    }
}
