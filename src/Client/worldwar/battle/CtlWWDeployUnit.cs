using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>One type of the player's soldiers, and how many of them are to march.</summary>
public class CtlWWDeployUnit : GameBehaviour
{
    public string unitType;

    /// <summary>The slider's value, from 0 to 1: the share of the soldiers at home that is to march.</summary>
    public float cursor;

    [Scene] public Image unitIcon;
    [Scene] public Text unitName, deployCount, ownCount;
    [Scene("sliderItem")] public Slider slider;

    private CtlWWDeployUI ctlWWDeployUI => field ??= Object.GetInParents<CtlWWDeployUI>();

    /// <summary>The number of soldiers of this type at home now, and the number that the row shows.</summary>
    private long own => Math.Max(0, i.d.db.Long("units", unitType, "own"));
    private long shownOwn;

    public override void OnEnabled()
    {
        slider.Value = 0;
        unitIcon.Sprite = u.getCurrentUnitImageByType(unitType);
        unitName.Value = u.getUnitTypeShowName(unitType) + "\n" + u.getCurrentUnitShowNameByType(unitType);
        showOwn();
    }

    /// <summary>
    /// Updates the row if soldiers come home or fall while the player chooses. The chosen number stays the same if that many are still at
    /// home.
    /// </summary>
    public override void OnFrame()
    {
        if (own == shownOwn || ctlWWDeployUI.tmpUnits is not { } chosen) return;
        showOwn();
        var count = Math.Min(chosen.Long("units", unitType, "own"), own);
        cursor = own == 0 ? 0 : (float)count / own;
        slider.SetSilently(cursor);
        choose(count);
    }

    public virtual void initSlider()
    {
        OnEnabled();
        OnSliderChange();
    }

    public virtual void OnSliderChange()
    {
        try
        {
            cursor = slider.Value;
            if (ctlWWDeployUI.tmpUnits is not null) choose(Round.ToLong((double)cursor * own));
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
        }
    }

    private void showOwn()
    {
        shownOwn = own;
        slider.Interactable = own > 0;
        ownCount.Value = "/ " + u.getNumberText(own);
    }

    private void choose(long count)
    {
        ctlWWDeployUI.tmpUnits["units"][unitType].SetField("own", count);
        deployCount.Value = "<color=#037703>" + u.getNumberText(count) + "</color>";
        ctlWWDeployUI.showBalance();
    }
}
