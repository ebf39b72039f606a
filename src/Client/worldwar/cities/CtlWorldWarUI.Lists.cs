using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The lists of cities. In each, those that can be attacked now come first.</summary>
public partial class CtlWorldWarUI
{
    /// <summary>The list that is shown: "occupied", "nearby", "special", "favoriate", "homeland", "major" or "nation".</summary>
    public string activeMode = "";

    private const float PagesHeight = 40;

    public int totalCount, totalPages, currentPage = 1, numberPerPage = 20, activePageNumber;

    /// <summary>The ids of the list's cities, in the order shown.</summary>
    public List<string> activeDS = [];

    /// <summary>
    /// The key of the place where the player lives, the code of his nation, and the code of the nation whose cities are listed.
    /// </summary>
    public string locationKey = "", homeNation = "", targetNation = "";

    [Scene("citiesContainer")] public List<CtlWorldWarCityItem> citiesItemList;
    [Scene("cityPageList")] public List<BtnWorldWarSetPage> cityPageItemList;
    [Scene] public ScrollView cityScroll, pageScroll;
    [Scene] public SceneObject noOwnCities, noFavourites, noCities;

    private XSONObject lists => i.d.db["citiesCache"];

    /// <summary>Whether the player's own cities are listed and he has taken or lost one since the list was made.</summary>
    private bool ownHaveChanged => activeMode == "occupied" && !ReferenceEquals(listed, lists["occupied"]);

    private XSONObject listed;

    public virtual void setPage(int page) => fillCities(page);

    public virtual void setOccupiedPageVars() => setList("occupied", lists["occupied"]);
    public virtual void setNearbyPageVars() => setList("nearby", lists.At("nearby", locationKey));
    public virtual void setSpecialPageVars() => setList("special", i.specialCityList);
    public virtual void setFavoriatePageVars() => setList("favoriate", lists["favList"]);
    public virtual void setHomelandPageVars() => setList("homeland", i.getCountryMajorCitiesID(homeNation));
    public virtual void setMajorPageVars() => setList("major", lists["major"]);

    public virtual void setNationPageVars(string nation)
    {
        targetNation = nation;
        setList("nation", i.getCountryMajorCitiesID(nation));
    }

    /// <summary>Lists the cities that a search has found, in the same mode as the cities of a nation.</summary>
    public void setFoundPageVars(XSONObject cities)
    {
        targetNation = "";
        setList("nation", cities);
    }

    /// <summary>Lists the cities, beginning with those that can be attacked now. The list ends before the first city that has no live record.</summary>
    public virtual void reSortArrayDS(XSONObject cities)
    {
        List<string> attackable = [], waiting = [];
        if (cities is not null)
            foreach (var city in cities.list)
            {
                if (i.cityXSON.At(city.str) is not { } live)
                {
                    xDebug.LogError("no live record of city " + city.str);
                    break;
                }
                (now >= live.Long("pu2") ? attackable : waiting).Add(city.str);
            }
        activeDS = [.. attackable, .. waiting];
        if (activeDS.Count < cities?.list.Count) xDebug.LogError($"{activeDS.Count} of {cities.Count} cities are listed: {string.Join(' ', activeDS)} of {cities}");
    }

    /// <summary>Shows a button for each page. If there are more pages than buttons, the last pages have none.</summary>
    public virtual void fillPageList()
    {
        for (var at = 0; at < cityPageItemList.Count; at++)
        {
            if (at < totalPages) cityPageItemList[at].setPageNumber(at + 1);
            cityPageItemList[at].Object.Active = at < totalPages;
        }
    }

    /// <param name="pageNumber">The first page is 1.</param>
    public virtual void fillCities(int pageNumber)
    {
        activePageNumber = pageNumber;
        fillRows(pageNumber);
        cityScroll.VerticalPosition = 1;
        if (numberPerPage * (pageNumber - 1) is var first && first < activeDS.Count) glideTo(activeDS[first]);
    }

    private void fillRows(int pageNumber)
    {
        var first = numberPerPage * (pageNumber - 1);
        for (var at = 0; at < citiesItemList.Count; at++)
            if (first + at < activeDS.Count) citiesItemList[at].show(activeDS[first + at], activeMode);
            else citiesItemList[at].Object.Active = false;
    }

    /// <summary>Makes each row show its city's new record.</summary>
    public virtual void refreshCities()
    {
        foreach (var row in citiesItemList) row.dyPointerUpdate = true;
    }

    /// <summary>
    /// Updates the list of the player's own cities. No row moves, so that he can't press the wrong city: a lost city keeps its row, which
    /// shows the new holder, and new cities come last.
    /// </summary>
    private void addOwnCities()
    {
        listed = lists["occupied"];
        activeDS.AddRange([.. listed.list.Select(static city => city.str).Except(activeDS).Where(i.cityXSON.HasField)]);
        countPages(activeDS.Count);
        fillRows(activePageNumber);
    }

    private void countPages(int cities)
    {
        totalCount = cities;
        totalPages = (totalCount + numberPerPage - 1) / numberPerPage;
        fillPageList();
        showEmptiness();
    }

    private void setList(string mode, XSONObject cities)
    {
        (activeMode, listed) = (mode, cities);
        currentPage = 1;
        reSortArrayDS(cities);
        showOnMap();
        countPages(cities?.list.Count ?? 0);
        fillCities(1);
        pageScroll.HorizontalPosition = 0;
    }

    /// <summary>
    /// If the list is empty, says why. If there is only one page, the list of cities also takes up the space of the page buttons.
    /// </summary>
    private void showEmptiness()
    {
        pageScroll.Object.Active = totalPages > 1;
        var (list, pages) = (cityScroll.Object, pageScroll.Object.Active ? PagesHeight : 0);
        list.PlaceBox(0, 0, list.Width, list.Parent.Height - pages, Anchor.Fill);
        noOwnCities.Active = totalCount == 0 && activeMode == "occupied";
        noFavourites.Active = totalCount == 0 && activeMode == "favoriate";
        noCities.Active = totalCount == 0 && !noOwnCities.Active && !noFavourites.Active;
    }
}
