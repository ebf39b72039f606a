using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The form for choosing soldiers to march to the chosen place. Soldiers in the camp can only go to rally points.
/// From there, they can march to other places.
/// </summary>
public class RTSDeployUI : GameBehaviour
{
    public string channelID;

    /// <summary>The source from which the player last chose soldiers.</summary>
    public string activeSourceID;

    [Scene("destinationCity")] public Text destinationCityText;
    [Scene] public SceneObject cityUI, campUI, cityList, rallyHint;
    [Scene] public TargetDefence defence;
    [Scene("campDeploySourceUI")] public RTSDeploySource campDeploySource;
    [Scene("cityList")] public List<RTSDeploySource> cityItemList;

    /// <summary>The list of routes. It is hidden while this form is open.</summary>
    [Scene("cityDeployUI/popup")] public SceneObject ways;

    /// <summary>The troops that the form shows, as text. The rows are updated only when this text changes.</summary>
    private string shown = "";

    private IEnumerable<RTSDeploySource> shownSources => cityItemList.Where(static source => source.Object.Active);

    public override void OnDisabled() => ways.Active = true;

    public override void OnEnabled()
    {
        ways.Active = false;
        cityUI.GetInChildren<ScrollView>().VerticalPosition = 1;
        updateUI();
    }

    public virtual void updateUI()
    {
        var target = u.rtsMap.activeLocationID;
        destinationCityText.Value = u.getPlaceName(target);
        channelID = u.rtsMap.activeDeployChannelID;
        activeSourceID = null;
        shown = "";
        var isRally = UIEngine.isRallyPoint(target);
        campUI.Active = isRally;
        foreach (var source in cityItemList) source.Object.Active = false;
        if (isRally)
        {
            cityUI.Active = rallyHint.Active = false;
            show(campDeploySource, "camp");
        }
        else refresh();
    }

    public void closeUI()
    {
        Object.Active = false;
        if (u.rtsMap.rtsLocationDeploy.hasOneWay) u.rtsMap.unsetPopupUI();
    }

    /// <summary>
    /// Called when something has changed on the map. What the player has already chosen stays chosen, unless the soldiers have left. Nothing may
    /// move under his pointer: a place that soldiers have just reached comes last, a place that all soldiers have left keeps its row, and the window
    /// keeps its size. When the form opens, the largest armies come first.
    /// </summary>
    public void refresh()
    {
        if (campUI.Active) return;
        var cities = u.rtsMap.getPlayerDeployableCities();
        var text = cities.ToPlainString();
        if (text != shown) show(cities);
        shown = text;
        compare();
    }

    private void show(XSONObject cities)
    {
        cityList.Get<KeepsRoom>().holds = shownSources.Any();
        foreach (var source in shownSources) source.refresh();
        string[] added = [.. cities.keys.Except(shownSources.Select(static source => source.sourceID))];
        foreach (var id in added.OrderByDescending(id => cities[id]["units"].list.Sum(static unit => unit.Long("own"))))
        {
            var free = cityItemList.Where(static source => !source.Object.Active).MinBy(static source => source.Object.Index);
            if (free is null) cityItemList.Add(free = Stage.Templates.Instantiate("TroopSource", cityList).Get<RTSDeploySource>());
            free.Object.Active = true;
            show(free, id);
        }
        cityUI.Active = shownSources.Any();
        rallyHint.Active = !cityUI.Active;
    }

    /// <summary>Shows whether the chosen soldiers are enough to take the place.</summary>
    internal void compare()
    {
        if (!campUI.Active) defence.Show(shownSources.FirstOrDefault(source => source.sourceID == activeSourceID)?.worth ?? 0);
    }

    private void show(RTSDeploySource source, string id)
    {
        (source.channelID, source.sourceID, source.deployUI) = (channelID, id, this);
        source.updateUI();
    }
}
