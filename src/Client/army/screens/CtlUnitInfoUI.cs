using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the player's soldiers can do, type by type.</summary>
public class CtlUnitInfoUI : GameBehaviour
{
    [Scene] public List<CtlUnitInfoItem> unitItems;

    public override void OnEnabled() => updateUI();

    public virtual void updateUI()
    {
        foreach (var item in unitItems) item.Object.Active = u.isUnitTypeUnlocked(item.unitType);
    }
}

/// <summary>One of them. Values that are nothing take no room.</summary>
public class CtlUnitInfoItem : GameBehaviour
{
    public string unitType;

    [Scene("unitIcon")] public Image unitIconImage;
    [Scene("unitName")] public Text unitNameText;
    [Scene] public SceneObject[] stars;
    [Scene] public List<CtlUnitAttribute> attributes;

    public override void OnEnabled()
    {
        updateStars(u.isUnitTypeUnlocked(unitType) ? u.getUnitTypeStar(unitType) : 0);
        updateUI();
    }

    public virtual void updateUI()
    {
        unitIconImage.Sprite = u.getCurrentUnitImageByType(unitType);
        unitNameText.Value = u.getUnitTypeShowName(unitType) + " - " + u.getCurrentUnitShowNameByType(unitType);
        foreach (var attribute in attributes) attribute.Show(u.getUnitAttribute(unitType, attribute.value));
    }

    public virtual void updateStars(int starCount) => stars.Show(starCount);
}

/// <summary>A value of a soldier, with its name.</summary>
public class CtlUnitAttribute : GameBehaviour
{
    /// <summary>The value's field, and the text that names it.</summary>
    public string value, title;

    [Scene("title")] public Text titleText;
    [Scene("nr")] public Text nrText;

    public void Show(string number)
    {
        Object.Active = number != "";
        titleText.Value = i.lng.getText(title);
        nrText.Value = number;
    }
}
