using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Troops who can march to the chosen place: those in the camp, or in one of the player's places on the battle map.</summary>
public class RTSDeploySource : GameBehaviour
{
    private const string Camp = "camp";

    public string channelID;

    /// <summary>"camp", or the id of a place.</summary>
    public string sourceID;

    /// <summary>All troops at the source.</summary>
    public XSONObject deployedArmy;

    /// <summary>How many soldiers are chosen to march, by group and kind.</summary>
    public XSONObject newDeploy;

    public RTSDeployUI deployUI;

    [Scene("sourceName")] public Text sourceNameText;
    [Scene("marchTime")] public Text marchTimeText;
    [Scene("unitList")] public List<CtlUnitInfo> unitItemList;
    [Scene("specialList")] public List<CtlSpecialInfo> specialItemList;
    [Scene("generalList")] public List<CtlGeneralInfo> generalItemList;
    [Scene] public Button allBtn, deployBtn;
    [Scene] public Text deployBtnTitle;
    [Scene] public ReasonSign deployReason;

    /// <summary>Warns that no soldier would stay in a place that the player holds: anybody could take it then.</summary>
    [Scene] public SceneObject nobodyStays;

    private IEnumerable<RTSDeploySlider> sliders =>
        unitItemList.Concat<ArmyEntryInfo>(specialItemList).Concat(generalItemList).Where(row => row.Object.Active).Select(row => row.Get<RTSDeploySlider>());

    /// <summary>The key of the text that says why the troops can't leave now; null if they can.</summary>
    private string obstacle => i.isArenaOver ? "ArenaOver" : i.isMarchOrdered ? "MarchWaits"
        : isLeft ? "NobodyThere"
        : sourceID == Camp ? i.nobodyLeaves
        : u.rtsMap.getCity(sourceID).At("battleKeys") is { Count: > 0 } ? "TroopsFight" : null;

    /// <summary>Whether all troops have left since the player began to choose.</summary>
    private bool isLeft;

    public long worth => newDeploy["units"].keys.Sum(key => newDeploy.Long("units", key) * SoldierPrice.Of(deployedArmy.At("units", key)));

    private void countStaying() => nobodyStays.Active =
        isChosen && sourceID != Camp && u.rtsMap.getCity(sourceID).Text("ownerInfo", "uuid") == i.d.uuid && sliders.All(static slider => slider.takesAll);

    private bool isChosen => newDeploy is not null && hasCounts(newDeploy["units"]);

    public override void OnEnabled()
    {
        if (sourceID is null) return;
        sourceNameText.Value = u.getPlaceName(sourceID);
        marchTimeText.Value = sourceID == Camp ? i.lng.getText("ThereAtOnce") : u.getMarchText(u.rtsMap.getMarchTime(sourceID, u.rtsMap.activeLocationID));
        deployedArmy = sourceID == Camp ? i.d.db : u.rtsMap.getPlayerCityTroops(sourceID);
        isLeft = deployedArmy is null;
    }

    /// <summary>Keeps a row for soldiers who have left, so that the other rows don't move.</summary>
    private void keepRows(XSONObject before)
    {
        if (sourceID == Camp) return;
        var (units, now) = (XSONObject.obj, deployedArmy.At("units"));
        foreach (var type in before["units"].keys) units.AddField(type, now.At(type) ?? before["units"][type].deepClone().Set(("own", 0)));
        foreach (var type in now.Keys())
            if (!units.HasField(type)) units.AddField(type, now[type]);
        deployedArmy = XSONObject.obj.With(("units", units));
    }

    public virtual void updateUI()
    {
        OnEnabled();
        expandList();
    }

    public virtual void expandList() => expandList(XSONObject.obj);

    /// <param name="chosen">How many soldiers the player had already chosen, by group and kind. Those who are still there stay chosen.</param>
    private void expandList(XSONObject chosen)
    {
        newDeploy = XSONObject.obj.With(("units", XSONObject.obj), ("special", XSONObject.obj), ("general", XSONObject.obj));
        bind(unitItemList, "units", chosen, (row, key, soldiers) => row.unitType = soldiers.HasField("unitType") ? soldiers.Text("unitType") : key);
        bind(specialItemList, "special", chosen, (row, key, soldiers) => row.unitKey = key);
        bind(generalItemList, "general", chosen, (row, key, soldiers) => row.unitKey = key);
        nobodyStays.Active = false;
    }

    public virtual void resetList()
    {
        foreach (var slider in sliders) slider.resetUI();
        nobodyStays.Active = false;
    }

    /// <summary>Called when the player has chosen soldiers at this source.</summary>
    public void setActiveSource()
    {
        deployUI.activeSourceID = sourceID;
        deployUI.compare();
        countStaying();
    }

    public virtual void chooseAll()
    {
        foreach (var slider in sliders) slider.choose(int.MaxValue);
        setActiveSource();
    }

    /// <summary>
    /// Updates the buttons. If the player has chosen soldiers at another source, the choice here is cleared, because an order is for one source only.
    /// </summary>
    public override void OnLateFrame()
    {
        if (sourceID is null || newDeploy is null) return;
        // While the player is choosing, soldiers may come home to the camp or be trained there.
        if (sourceID == Camp && unitItemList.Exists(static row => row.Object.Active && row.unitOwn != row.sourceData.Int("own"))) refresh();
        if (deployUI.activeSourceID != sourceID && isChosen) resetList();
        deployReason.Say((obstacle ?? (isChosen ? null : "TrainWhom")) is { } reason ? i.lng.getText(reason) : null);
        deployBtn.Style = deployBtnTitle.Style = isChosen ? "primary" : "steel";
        deployBtn.Interactable = isChosen;
        allBtn.Interactable = !isLeft;
    }

    /// <summary>Called when soldiers have come or left. Those who were chosen stay chosen.</summary>
    internal void refresh()
    {
        var before = deployedArmy;
        OnEnabled();
        keepRows(before);
        expandList(newDeploy);
        countStaying();
    }

    public virtual void tryDeplpy()
    {
        xDebug.LogError(" rts 派遣数据 " + newDeploy.ToLogString());
        var isSent = isChosen && i.deployTroops(sourceID, u.rtsMap.activeLocationID, channelID, deployedArmy["units"], newDeploy["units"]);
        resetList();
        deployUI.closeUI();
        // The popup closes, so that the player sees his soldiers set out.
        if (isSent) u.rtsMap.unsetPopupUI();
    }

    private void bind<T>(List<T> rows, string group, XSONObject chosen, Action<T, string, XSONObject> name) where T : ArmyEntryInfo
    {
        var troops = XSONObject.obj;
        foreach (var key in deployedArmy.At(group)?.keys ?? troops.keys)
        {
            var soldiers = deployedArmy[group][key];
            // Soldiers lent by the brotherhood stay at home.
            if ((group != "units" || soldiers.HasField("own")) && (sourceID != Camp || Names.Units.Contains(key))) troops.AddField(key, soldiers);
        }
        rows.ShowTroops(troops, (row, key, soldiers) =>
        {
            name(row, key, soldiers);
            var slider = row.Get<RTSDeploySlider>();
            (slider.deployType, slider.subType, slider.sourceData, slider.targetData, slider.deploySource) = (group, key, soldiers, newDeploy, this);
            slider.show(chosen.Int(group, key));
        });
    }

    private static bool hasCounts(XSONObject counts)
    {
        for (var at = 0; at < counts.Count; at++)
            if (counts[at].GetNumber() > 0) return true;
        return false;
    }
}
