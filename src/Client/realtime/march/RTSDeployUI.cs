using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Who marches to the chosen place. Only the camp sends soldiers to rally points, and only from there, or from other places, they march on.</summary>
public class RTSDeployUI : GameBehaviour
{
    public string channelID;

    /// <summary>The source of which the player chose soldiers last.</summary>
    public string activeSourceID;

    [Scene("destinationCity")] public Text destinationCityText;
    [Scene] public SceneObject cityUI, campUI, cityList, rallyHint;
    [Scene("campDeploySourceUI")] public RTSDeploySource campDeploySource;
    [Scene("cityList")] public List<RTSDeploySource> cityItemList;

    /// <summary>The troops that are shown, as text.</summary>
    private string shown = "";

    public override void OnEnabled() => updateUI();

    public virtual void updateUI()
    {
        var target = u.rtsMap.activeLocationID;
        destinationCityText.Value = u.getPlaceName(target);
        channelID = u.rtsMap.activeDeployChannelID;
        activeSourceID = null;
        shown = "";
        var isRally = UIEngine.isRallyPoint(target);
        campUI.Active = isRally;
        if (isRally)
        {
            cityUI.Active = rallyHint.Active = false;
            show(campDeploySource, "camp");
        }
        else showCities(u.rtsMap.getPlayerDeployableCities());
    }

    public void closeUI()
    {
        Object.Active = false;
        if (u.rtsMap.rtsLocationDeploy.hasOneWay) u.rtsMap.unsetPopupUI();
    }

    /// <summary>Something has changed on the map. Half-set sliders stay, unless their soldiers have gone.</summary>
    internal void refresh()
    {
        if (campUI.Active) return;
        var cities = u.rtsMap.getPlayerDeployableCities();
        var text = cities.ToPlainString();
        if (text == shown) return;
        if (cityItemList.Where(source => source.Object.Active).Select(source => source.sourceID).SequenceEqual(cities.keys))
        {
            shown = text;
            foreach (var source in cityItemList)
                if (source.Object.Active) source.refresh();
        }
        else showCities(cities);
    }

    private void showCities(XSONObject cities)
    {
        shown = cities.ToPlainString();
        cityUI.Active = cities.Count > 0;
        rallyHint.Active = cities.Count == 0;
        while (cityItemList.Count < cities.Count) cityItemList.Add(Stage.Templates.Instantiate("TroopSource", cityList).Get<RTSDeploySource>());
        for (var at = 0; at < cityItemList.Count; at++)
        {
            cityItemList[at].Object.Active = at < cities.Count;
            if (at < cities.Count) show(cityItemList[at], cities.keys[at]);
        }
    }

    private void show(RTSDeploySource source, string id)
    {
        (source.channelID, source.sourceID, source.deployUI) = (channelID, id, this);
        source.updateUI();
    }
}
