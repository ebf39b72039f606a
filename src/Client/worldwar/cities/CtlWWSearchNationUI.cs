using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Finds the great cities of a nation by its code.</summary>
public class CtlWWSearchNationUI : GameBehaviour
{
    [Scene("nationInputObj")] public InputField nationInputField;
    [Scene("nationIcon")] public Image nationIconImage;
    [Scene("nationName")] public Text nationNameText;

    /// <summary>The code that was typed last, in capitals.</summary>
    public string targetNation = "";

    /// <summary>Each search begins anew.</summary>
    public override void OnEnabled()
    {
        nationInputField.SetSilently("");
        targetNation = "";
        nationIconImage.Object.Active = nationNameText.Object.Active = false;
    }

    public virtual void OnEndEdit()
    {
        targetNation = nationInputField.Value.Trim().ToUpperInvariant();
        nationIconImage.Sprite = u.getCountryIcon(targetNation);
        nationNameText.Value = targetNation == "" ? "" : u.getCountryFullName(targetNation);
        nationIconImage.Object.Active = nationNameText.Object.Active = i.isCountryMajorCitiesExist(targetNation);
    }

    /// <summary>Shows its cities; the search has done its work then.</summary>
    public virtual void search()
    {
        if (!i.isCountryMajorCitiesExist(targetNation))
        {
            u.toast(i.lng.getText("NationDataDoesntExist"), "red");
            return;
        }
        u.ctlWorldWarUI.showCities();
        u.ctlWorldWarUI.setNationPageVars(targetNation);
        Object.Active = false;
    }
}
