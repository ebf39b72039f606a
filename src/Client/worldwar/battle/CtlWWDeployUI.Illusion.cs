using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Illusions: for gems, an army fights as if it were up to six times as large.</summary>
public partial class CtlWWDeployUI
{
    private const int MoreIllusions = 4;

    /// <summary>What the chosen soldiers were worth when illusions were offered.</summary>
    public int armyValue;

    /// <summary>The number of illusions that march with the army, from 0 to 5, masked by <see cref="XSONObject.Encode(long)"/>.</summary>
    public long deployMulti;

    [Scene] public SceneObject illusionUI;
    [Scene("illusionUI/yesButton")] public SceneObject yesButton;
    [Scene("illusionUI/illusionSliderItem")] public Slider illusionSlider;
    [Scene("illusionUI/illusionMulti")] public Text illusionMulti;
    [Scene("illusionUI/illusionPrice")] public Text illusionPrice;
    [Scene("illusionUI/illusionChecksign")] public Image illusionChecksign;

    private int illusions => Round.ToInt(illusionSlider.Value * MoreIllusions) + 1;

    private long priceOf(int count) => (long)count * i.getWWIllusionPrice(armyValue);

    private long gems => i.d.db.Long("playerInfo", "gem");

    /// <summary>Whether the player can pay for at least one illusion.</summary>
    public virtual bool allowIllusion()
    {
        armyValue = i.calcArmyValue(tmpUnits);
        return gems >= priceOf(1);
    }

    public virtual void illusionSliderChange()
    {
        var price = priceOf(illusions);
        illusionMulti.Value = "X " + illusions;
        // Instead of the factor, the player sees how much stronger the army becomes.
        illusionMulti.Instead = $"+{100 * illusions}%";
        illusionPrice.Value = u.getNumberText(price);
        illusionChecksign.ShowMet(gems >= price);
        yesButton.Allow(gems >= price);
    }

    public virtual void illusionSkip() => march(0);

    public virtual void illusionDo()
    {
        if (gems >= priceOf(illusions)) march(illusions);
    }

    private void offerIllusion()
    {
        illusionSlider.SetSilently(0);
        illusionSliderChange();
        illusionUI.Active = true;
    }

    private void march(int count)
    {
        chooseIllusion(count);
        illusionSlider.SetSilently(0);
        illusionUI.Active = false;
        delopyDo();
    }

    private void chooseIllusion(int count) => deployMulti = XSONObject.Encode(count);
}
