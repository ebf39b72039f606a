using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The titles above a list of items that a server may sell for the battle map. The game's own server sells none.</summary>
public class RTSInventoryUI : GameBehaviour
{
    private const string Title = "111";

    [Scene("itemTitle")] public Text itemTitleText;
    [Scene("weaponTitle")] public Text weaponTitleText;

    public virtual void initVars() { }

    public override void OnEnabled()
    {
        initVars();
        itemTitleText.Value = weaponTitleText.Value = i.lng.getText(Title);
    }
}

/// <summary>One of the items for sale.</summary>
public class RTSInventoryItem : GameBehaviour
{
    public string itemID;
    public bool isUsageUI;

    /// <summary>The form in which the player says how many items he wants. Set this before you call <see cref="OpenBuy"/>.</summary>
    public SceneObject buyMoreUI;

    public override void OnEnabled() => updateUI();

    public virtual void updateUI() { }

    public virtual void OpenBuy() => buyMoreUI.Active = true;

    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void Consume() { }
}

/// <summary>The form in which the player says how many items he wants: one to ten.</summary>
public class RTSBuyItemUI : GameBehaviour
{
    public string targetItemID;

    [Scene("currentNr")] public Text currentNrText;
    [Scene("sliderItem")] public Slider slider;

    public virtual void initVars() { }

    public override void OnEnabled()
    {
        initVars();
        updateUI();
    }

    public virtual void updateUI() { }

    public override void OnFrame() => currentNrText.Value = Math.Clamp((int)(slider.Value * 10), 1, 10).ToString();
}
