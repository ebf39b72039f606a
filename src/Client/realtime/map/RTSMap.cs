using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the places and panels of the real-time map share: the arena's data, what the player has chosen, and the one popup over the map.</summary>
public partial class RTSMap : GameBehaviour
{
    /// <summary>The active arena's data; null until it has arrived.</summary>
    public XSONObject arenaDataPointer;

    /// <summary>The camera of the map and the camera of its controls. Together they tell where on the screen to put the controls for a place.</summary>
    [Scene("rtsMiddleCamera")] public Camera MidCam;
    [Scene("RTSUI")] public Camera UICam;

    /// <summary>The id of the arena that was shown last.</summary>
    public string activeWorldID;

    /// <summary>What the player has chosen: a place, the route for a march to it, and a march.</summary>
    public string activeLocationID, activeDeployChannelID, activeMarchID;
    public XSONObject activeMarchInfo;

    [Scene("battleGround")] public CtlRTSZoom zoom;

    [Scene] public SceneObject cityList;

    /// <summary>All marching armies, and the roads on which they march. The roads are drawn below the places.</summary>
    [Scene] public MarchMedals armies;
    [Scene] public SceneObject marches;

    [Scene] public SceneObject cityMenusUI, mainButtonsUI, cityDeployUI, useAccelerateUI;
    [Scene("cityMenusUI")] public RTSLocationMenus rtsLocationMenus;
    [Scene("cityDeployUI")] public RTSLocationDeploy rtsLocationDeploy;
    [Scene("useAccelerateUI")] public RTSMarchAccelerate rtsMarchAccelerate;

    /// <summary>The open popup over the map, or null.</summary>
    public SceneObject activePopupUI;
    public bool allowPopupUI = true;

    /// <summary>The open popup or, if there is none, the open menu of a place.</summary>
    internal SceneObject opened => activePopupUI ?? (cityMenusUI.Active ? cityMenusUI : null);

    /// <summary>The versions that the arena's parts had when the map last read all of them.</summary>
    public Dictionary<string, int> syncVersions = [];

    /// <summary>Half the height of the part of the map that the player sees when he enters, in units of the map.</summary>
    private const float HomeSize = 560;

    private Dictionary<string, RTSLocation> places;

    /// <summary>The server's time for everything that moves or counts down on the map. Small corrections don't make it jump.</summary>
    public long now => i.rtsClock.At(Stage.Clock.Seconds);

    /// <summary>The share of a period, such as a march, that has passed. It is above 1 when the period is over.</summary>
    public float share(long start, long duration) => GlidingClock.Share(now, start, duration);

    /// <summary>Shows or hides all marches. After the end of the war, nobody marches.</summary>
    public void showMarches(bool shown) => armies.Object.Active = marches.Active = shown;

    /// <summary>Called twice each time that the player enters an arena: before the map is shown, and when it is shown.</summary>
    public override void OnEnabled()
    {
        places ??= cityList.Children.Select(place => place.Get<RTSLocation>()).Where(place => place is not null).ToDictionary(place => place.locationID);
        if (!i.rtsClock.IsSet) i.rtsClock.Hear(i.d.serverTime, Stage.Clock.Seconds);
        var isNew = activeWorldID != i.activeUAID;
        activeWorldID = i.activeUAID;
        arenaDataPointer = i.activeArena;
        if (isNew && arenaDataPointer is not null) showHome();
        mainButtonsUI.Active = true;
        readVersions();
    }

    /// <summary>
    /// Moves the view to a place where the player has troops. If there is none, it shows a place that he holds, or else a rally point.
    /// </summary>
    private void showHome()
    {
        var home = places.Keys.MaxBy(id =>
            (getPlayerCity(id).At("deployData", "units")?.Count > 0, getCity(id).Text("ownerInfo", "uuid") == i.d.uuid, UIEngine.isRallyPoint(id)));
        var at = places[home].Object.LocalPosition;
        zoom.lookAt(new System.Numerics.Vector2(at.X, at.Y), HomeSize);
    }

    /// <summary>Updates everything on the map after the arena's data has been replaced.</summary>
    public virtual void showArena()
    {
        OnEnabled();
        refreshUI(places.Keys);
    }

    public override void OnDisplayFrame(float seconds) => i.rtsClock.Glide(seconds);

    /// <summary>A place's object on the map, or null.</summary>
    public virtual SceneObject getLocation(string locationID) => places.GetValueOrDefault(locationID ?? "")?.Object;

    // A place's records: what everybody sees, what the player has there, and what his brotherhood has there. Null if there is none.
    public virtual XSONObject getCity(string locationID) => arenaDataPointer.At("cities", locationID);
    public virtual XSONObject getPlayerCity(string locationID) => arenaDataPointer.At("player", "cities", locationID);
    public virtual XSONObject getBroCity(string locationID) => i.getUBID() is { Length: > 0 } ? arenaDataPointer.At("brotherhood", "cities", locationID) : null;

    /// <summary>Whether the place belongs to the player or to a member of his brotherhood.</summary>
    internal bool isOurs(string locationID)
    {
        var (owner, brotherhood) = (getCity(locationID).At("ownerInfo"), i.getUBID());
        return owner.Text("uuid") is { Length: > 0 } holder && (holder == i.d.uuid || brotherhood is { Length: > 0 } && owner.Text("ubid") == brotherhood);
    }

    /// <summary>
    /// The key of the text that says whether soldiers of the given worth are enough to take a place; "" if the place can't be attacked, or if it is
    /// defended and the worth is 0.
    /// </summary>
    internal string getOdds(string locationID, long worth)
    {
        var grade = getCity(locationID).Int("deployTotal");
        return UIEngine.isRallyPoint(locationID) || isOurs(locationID) ? "" : grade == 0 ? "NobodyDefends" : worth == 0 ? ""
            : Defence.Compare(worth, grade, arenaDataPointer.Long("ctl", "strongest")) switch { 1 => "ClearlyStronger", -1 => "ClearlyWeaker", _ => "EvenlyStrong" };
    }

    /// <summary>The worth of the player's soldiers on this map or, if he has none here, of his soldiers at home.</summary>
    internal long armyWorth
    {
        get
        {
            var worth = 0L;
            foreach (var city in arenaDataPointer["player"]["cities"].list) worth += DataEngine.worthOf(city.At("deployData", "units"));
            return worth > 0 ? worth : DataEngine.worthOf(i.d.db["units"]);
        }
    }

    /// <summary>How long the player's soldiers march from one place to another, in milliseconds.</summary>
    public long getMarchTime(string from, string to)
    {
        var (places, faster) = (i.d.db["gameSettings"]["RTSLocations"], 0L);
        foreach (var city in arenaDataPointer["cities"].list)
            if (city.Text("buffType") == "speed" && city.Text("ownerInfo", "uuid") == i.d.uuid) faster += city.Long("buffNr");
        return MarchTime.Over(double.Hypot(places.Long(from, "x") - places.Long(to, "x"), places.Long(from, "y") - places.Long(to, "y")), faster);
    }

    public virtual void setPopupUI(SceneObject newPop)
    {
        if (newPop is null) return;
        activePopupUI?.Active = false;
        activePopupUI = newPop;
        activePopupUI.Active = true;
        allowPopupUI = false;
        cityMenusUI?.Active = false;
    }

    public virtual void unsetPopupUI()
    {
        if (activePopupUI is { ActiveInScene: true }) Stage.Sound.PlayOnce("close");
        activePopupUI?.Active = false;
        activePopupUI = null;
        allowPopupUI = true;
    }

    public virtual void openCityMenuUI()
    {
        if (getLocation(activeLocationID) is not { } place) return;
        rtsLocationMenus.setAttachObj(place, activeLocationID);
        cityMenusUI.Active = true;
        // Near the upper edge, the menu covers the arena's title, not the other way around.
        cityMenusUI.Index = cityMenusUI.Parent.Children.Count - 1;
        zoom.makeRoomFor(place);
    }

    /// <summary>Updates a place and the open popup, even if the popup is about a different place.</summary>
    public virtual void refreshUI(string locationID)
    {
        if (!string.IsNullOrEmpty(locationID)) refreshUI([locationID]);
    }

    /// <summary>
    /// Updates several places at once, and the popup. While the map isn't shown, this does nothing, because
    /// everything is updated when it is shown again.
    /// </summary>
    public virtual void refreshUI(IReadOnlyCollection<string> locationIDs)
    {
        if (!Object.ActiveInScene) return;
        foreach (var id in locationIDs) places.GetValueOrDefault(id)?.OnEnabled();
        if (cityMenusUI is { Active: true }) rtsLocationMenus.OnEnabled();
        if (activePopupUI is not { ActiveInScene: true }) return;
        activePopupUI.Get<RTSLocationInfo>()?.OnEnabled();
        activePopupUI.Get<RTSLocationDeploy>()?.OnEnabled();
    }

    /// <summary>The player's troops that could march to the chosen place, grouped by the place where they are.</summary>
    public virtual XSONObject getPlayerDeployableCities()
    {
        var all = XSONObject.obj;
        foreach (var id in arenaDataPointer.At("player", "cities")?.keys ?? all.keys)
            if (id != activeLocationID && getPlayerCityTroops(id) is { } troops) all.AddField(id, troops);
        return all;
    }

    /// <summary>A copy of the player's troops in a place, or null if he has none there.</summary>
    public virtual XSONObject getPlayerCityTroops(string cityID) =>
        getPlayerCity(cityID).At("deployData") is { } troops && troops.At("units")?.list.Any(unit => unit.Long("own") > 0) == true ? troops.deepClone() : null;

    /// <summary>Whether the player has soldiers in at least one place of this map.</summary>
    public bool hasTroops
    {
        get
        {
            var cities = arenaDataPointer.At("player", "cities");
            for (var at = 0; at < (cities?.Count ?? 0); at++)
                if (cities[at].At("deployData", "units") is { Count: > 0 }) return true;
            return false;
        }
    }

    private void readVersions()
    {
        syncVersions.Clear();
        if (arenaDataPointer is null) return;
        note(":", arenaDataPointer["ctl"], "version");
        foreach (var id in arenaDataPointer["cities"].keys) note($":{id}:", arenaDataPointer["cities"][id], "version");
        note($":{i.d.uuid}:Public:", arenaDataPointer["player"], "publicVersion");
        note($":{i.d.uuid}:Private:", arenaDataPointer["player"], "privateVersion");
        if (arenaDataPointer.HasField("brotherhood")) note($":{i.getUBID()}:", arenaDataPointer["brotherhood"], "version");
        if (arenaDataPointer.HasField("nationVersion")) note($":{i.getPlayerNation()}:", arenaDataPointer, "nationVersion");

        void note(string part, XSONObject node, string field) => syncVersions[activeWorldID + part + "Version"] = node.Int(field);
    }
}
