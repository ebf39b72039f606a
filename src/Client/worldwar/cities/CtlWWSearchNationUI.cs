using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Finds the great cities of a nation by its code or name, or a city by its own.</summary>
public class CtlWWSearchNationUI : GameBehaviour
{
    [Scene("nationInputObj")] public InputField nationInputField;
    [Scene("nationIcon")] public Image nationIconImage;
    [Scene("nationName")] public Text nationNameText;

    /// <summary>The code that was typed last, in capitals, or that of the nation that was.</summary>
    public string targetNation = "";

    /// <summary>Where no nation is called so, the cities that are.</summary>
    private XSONObject cities;

    /// <summary>Each search begins anew.</summary>
    public override void OnEnabled()
    {
        nationInputField.SetSilently("");
        (targetNation, cities) = ("", null);
        nationIconImage.Object.Active = nationNameText.Object.Active = false;
    }

    public virtual void OnEndEdit()
    {
        var typed = nationInputField.Value.Trim();
        targetNation = typed.ToUpperInvariant();
        if (!i.isCountryMajorCitiesExist(targetNation)) targetNation = i.findCountry(typed) ?? targetNation;
        var isNation = i.isCountryMajorCitiesExist(targetNation);
        cities = isNation ? null : i.findCities(typed);
        var first = cities is { Count: > 0 } ? cities[0].str : null;
        nationIconImage.Sprite = u.getCountryIcon(first is null ? targetNation : i.cityData.Text(first, "co"));
        nationNameText.Value = first is not null ? u.getCityName(first) + (cities.Count > 1 ? " +" + (cities.Count - 1) : "") : targetNation == "" ? "" : u.getCountryFullName(targetNation);
        nationIconImage.Object.Active = nationNameText.Object.Active = isNation || first is not null;
    }

    /// <summary>Shows the cities; the search has done its work then.</summary>
    public virtual void search()
    {
        var isNation = i.isCountryMajorCitiesExist(targetNation);
        if (!isNation && cities is not { Count: > 0 })
        {
            u.toast(i.lng.getText("NationDataDoesntExist"), "red");
            return;
        }
        u.ctlWorldWarUI.showCities();
        if (isNation) u.ctlWorldWarUI.setNationPageVars(targetNation);
        else u.ctlWorldWarUI.setFoundPageVars(cities);
        Object.Active = false;
    }
}
