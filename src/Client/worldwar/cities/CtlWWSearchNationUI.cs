using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Finds the great cities of a nation by the nation's code or name, or a city by its own name.</summary>
public class CtlWWSearchNationUI : GameBehaviour
{
    [Scene("nationInputObj")] public InputField nationInputField;
    [Scene("nationIcon")] public Image nationIconImage;
    [Scene("nationName")] public Text nationNameText;

    /// <summary>The code of the nation whose code or name was typed. If there is no such nation, this holds the typed letters in capitals.</summary>
    public string targetNation = "";

    /// <summary>The cities whose names contain what was typed. Empty if a nation was found.</summary>
    private XSONObject cities;

    private bool isNation => i.isCountryMajorCitiesExist(targetNation);

    public override void OnEnabled()
    {
        nationInputField.SetSilently("");
        (targetNation, cities) = ("", XSONObject.arr);
        nationIconImage.Object.Active = nationNameText.Object.Active = false;
    }

    public virtual void OnEndEdit()
    {
        var typed = string.Concat(nationInputField.Value.Where(char.IsLetter));
        targetNation = typed.ToUpperInvariant();
        if (!isNation) targetNation = i.findCountry(typed) ?? targetNation;
        cities = isNation ? XSONObject.arr : i.findCities(typed);
        nationIconImage.Object.Active = nationNameText.Object.Active = isNation || cities.Count > 0;
        if (isNation) (nationIconImage.Sprite, nationNameText.Value) = (u.getCountryIcon(targetNation), u.getCountryFullName(targetNation));
        else if (cities.Count > 0) nameCities();
    }

    /// <summary>Shows the cities that were found, and closes the search.</summary>
    public virtual void search()
    {
        if (!isNation && cities.Count == 0)
        {
            u.toast(i.lng.getText("NationDataDoesntExist"), "red");
            return;
        }
        u.ctlWorldWarUI.showCities();
        if (isNation) u.ctlWorldWarUI.setNationPageVars(targetNation);
        else u.ctlWorldWarUI.setFoundPageVars(cities);
        Object.Active = false;
    }

    private void nameCities()
    {
        var first = cities[0].str;
        nationIconImage.Sprite = u.getCountryIcon(i.cityData.Text(first, "co"));
        nationNameText.Value = u.getCityName(first) + (cities.Count > 1 ? $" +{cities.Count - 1}" : "");
    }
}
