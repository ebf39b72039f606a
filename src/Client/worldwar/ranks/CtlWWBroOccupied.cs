using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The cities that one of the leading brotherhoods holds. If there are more cities than rows, the last ones aren't shown.</summary>
public class CtlWWBroOccupied : GameBehaviour
{
    [Scene("broCitiesContainer")] public List<CtlWorldWarCityItem> citiesItemList;
    [Scene("broCities")] public ScrollView cities;

    /// <summary>The brotherhood's name.</summary>
    [Scene] public Text title;

    /// <summary>The cities' ids.</summary>
    public XSONObject activeDS;

    public override void OnEnabled() => fillCities();

    public virtual void fillCities()
    {
        for (var at = 0; at < citiesItemList.Count; at++)
            if (at < activeDS?.list.Count) citiesItemList[at].show(activeDS[at].str, "major");
            else citiesItemList[at].Object.Active = false;
        cities.VerticalPosition = 1;
    }
}
