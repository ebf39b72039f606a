using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Here, the player founds a brotherhood, which belongs to his nation. If he closes the screen and comes back, his entries are still there.</summary>
public class CtlBroCreateUI : LiveView
{
    public const int Emblems = 22, LongestName = CtlRegisterUI.LongestName;

    public string broName = "", broIcon = "", broNation = "", broDesc = "";

    [Scene("BroName")] public InputField BroNameInputField;
    [Scene("BroDesc")] public InputField BroDescInputField;
    [Scene("BroIcon")] public Image BroIconImage;
    [Scene("BroNation")] public Image BroNationImage;
    [Scene] public Image resIcon, resCheckSign;
    [Scene] public Text resPrice, broPreview;
    [Scene] public SceneObject createButton;
    [Scene] public ReasonSign createReason;
    [Scene("iconList")] public List<CtlBroIcon> iconItemList;

    private long price = -1;

    public override void OnEnabled()
    {
        // The last emblem is never suggested. Only players who choose it themselves get it.
        if (broIcon == "") broIcon = "bro" + i.random.Next(1, Emblems);
        price = -1;
        getBroNation();
        createIconView();
        base.OnEnabled();
    }

    public virtual void getBroNation()
    {
        broNation = u.getPlayerNation();
        BroNationImage.Sprite = u.getCountryIcon(broNation);
    }

    public virtual void createIconView()
    {
        for (var at = 0; at < iconItemList.Count; at++)
        {
            iconItemList[at].Object.Active = at < Emblems;
            if (at < Emblems) iconItemList[at].show("bro" + (at + 1));
        }
    }

    public override void updateUI()
    {
        BroIconImage.SpriteName = broIcon;
        broPreview.Value = BroNameInputField.Value;
        foreach (var cell in iconItemList) cell.mark(broIcon);
        var payable = u.getBrotherhoodCreateCheck();
        resCheckSign.ShowMet(payable);
        createButton.Allow(payable);
        if (payable) createReason.Say(null);
        else createReason.SayLack("material", i.getBrotherhoodCreatePrice());
        if (price == i.getBrotherhoodCreatePrice()) return;
        price = i.getBrotherhoodCreatePrice();
        resIcon.Sprite = u.getResourceIcon("material");
        resPrice.Value = u.getBrotherhoodCreatePrice();
    }

    public virtual void OnEndEdit()
    {
        if (BroNameInputField.FitName(LongestName)) u.toast(i.lng.getText("NameMax18"), "red");
        (broName, broDesc) = (BroNameInputField.Value, BroDescInputField.Value);
    }

    public virtual void createBrotherhood()
    {
        // Requests can't contain line breaks. Spaces take their place, so that words don't run together.
        var (name, description) = (u.censorInput(broName).Trim(), u.censorInput(broDesc.Replace('\n', ' ')));
        if (broName != "" && (broName + broDesc).Contains('"')) u.toast(i.lng.getText("InputIllegalQuote"), "red");
        else if (name == "") u.toast(i.lng.getText("BroNameInput"), "red");
        // A raid may have taken some of the material since the screen was updated.
        else if (!u.getBrotherhoodCreateCheck()) updateUI();
        else
        {
            u.waiting = true;
            i.createBrotherhood(name, broIcon, broNation, description);
            u.unsetPopupUI();
        }
    }
}

/// <summary>One of the emblems to choose from.</summary>
public class CtlBroIcon : GameBehaviour, IPointerDown
{
    [Scene("broIcon")] public Image broIconImage;

    public string iconName = "";

    public void show(string name) => broIconImage.SpriteName = iconName = name;

    public void mark(string chosen) => Get<Button>().ShowReady(iconName == chosen);

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        var form = Object.GetInParents<CtlBroCreateUI>();
        form.broIcon = iconName;
        form.updateUI();
    }
}

/// <summary>A picture that also appears in a second image when the player presses it.</summary>
public class ChooseBroIcon : GameBehaviour, IPointerDown
{
    public Image currentIcon, showIcon;

    public virtual void OnPointerDown(PointerEvent pointer) => showIcon.Sprite = currentIcon.Sprite;
}
