using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>One type of the player's soldiers, and how many of them are to march.</summary>
public class CtlWWDeployUnit : GameBehaviour
{
    public string unitType;

    /// <summary>The slider's value when it was last read.</summary>
    public float cursor;

    [Scene] public Image unitIcon;
    [Scene] public Text unitName, deployCount, ownCount;
    [Scene("sliderItem")] public Slider slider;

    private CtlWWDeployUI ctlWWDeployUI => field ??= Object.GetInParents<CtlWWDeployUI>();

    private XSONObject own => i.d.db["units"][unitType];

    public override void OnEnabled()
    {
        slider.Value = 0;
        unitIcon.Sprite = u.getCurrentUnitImageByType(unitType);
        unitName.Value = u.getUnitTypeShowName(unitType) + "\n" + u.getCurrentUnitShowNameByType(unitType);
        slider.Interactable = own.Long("own") != 0;
        ownCount.Value = "/ " + u.getNumberText(own.Long("own"));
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
            if (ctlWWDeployUI.tmpUnits is not { } chosen) return;
            var count = Round.ToLong((double)cursor * own.Long("own"));
            chosen["units"][unitType].SetField("own", count);
            deployCount.Value = "<color=#037703>" + u.getNumberText(count) + "</color>";
            ctlWWDeployUI.showBalance();
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
        }
    }
}
