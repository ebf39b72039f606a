/*
 * Fills the popup for the place whose id is in rtsMap.activeLocationID. OnEnabled runs at opening
 * and after each change: initPointers looks the records up again, then the show methods write
 * holder, gift and armies from them. So initPointers has to come first, and nothing else may run
 * if it finds no settings. Between refreshes, OnFrame only moves the two clocks, using the records
 * and the buffType that the last refresh stored.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Everything about the chosen place of the battle map: what it gives, who holds it, and which armies are there, on their way there, or fighting for it.
/// </summary>
public class RTSLocationInfo : GameBehaviour
{
    /// <summary>
    /// The gifts whose rate showBonus works out by whole division. Its switch sends whatever isn't
    /// money or material to the civilizationRes text, so a new entry here also needs its own case
    /// there.
    /// </summary>
    private static readonly string[] yields = ["money", "material", "civilizationRes"];

    [Scene("cityIcon")] public Image cityIconImage;
    [Scene("cityName")] public Text cityNameText;
    [Scene("nationIcon")] public Image nationIconImage;
    [Scene("cityType")] public Text cityTypeText;
    [Scene("bonusTitle")] public Text bonusTitleText;

    /// <summary>What a place gives in addition to its points. Only one of these rows is shown.</summary>
    [Scene] public SceneObject moneyBonusUI, materialBonusUI, civilizationResBonusUI, gemBonusUI, honorBonusUI, atkBonusUI, hpBonusUI, speedBonusUI, weaponBonusUI;

    [Scene("pointsBonusNr")] public Text pointsBonusNrText;
    [Scene("moneyBonusNr")] public Text moneyBonusNrText;
    [Scene("materialBonusNr")] public Text materialBonusNrText;
    [Scene("civilizationResBonusNr")] public Text civilizationResBonusNrText;
    [Scene("honorBonusNr")] public Text honorBonusNrText;
    [Scene("atkBonusNr")] public Text atkBonusNrText;
    [Scene("hpBonusNr")] public Text hpBonusNrText;
    [Scene("speedBonusNr")] public Text speedBonusNrText;
    [Scene("weaponCountdownHint")] public Text weaponCountdownHintText;
    [Scene("weaponCountdown")] public Text weaponCountdownText;

    [Scene("attackDiffTitle")] public Text attackDiffTitleText;
    [Scene] public Image[] diffStars;

    /// <summary>
    /// Whether the player's soldiers on this map are a match for the place's garrison. The difficulty stars don't say
    /// that: they only compare the garrison with the strongest one on the map.
    /// </summary>
    [Scene] public Text odds;

    [Scene("occupiedTitle")] public Text occupiedTitleText;
    [Scene("ownerName")] public Text ownerNameText;
    [Scene("ownerNation")] public Image ownerNationImage;
    [Scene("ownerNationTitle")] public Text ownerNationTitleText;
    [Scene("ownerBroIcon")] public Image ownerBroIconImage;
    [Scene("ownerBroName")] public Text ownerBroNameText;
    [Scene("occupiedTime")] public Text occupiedTimeText;

    [Scene("memo")] public Text memoText;
    [Scene("memoBtn")] public Button memoBtnCtl;
    [Scene("memoBtnTitle")] public Text memoBtnTitleText;

    /// <summary>The holder's memo. Only he can change it.</summary>
    [Scene] public SceneObject memoPanel;

    /// <summary>What the place is, what it gives and who holds it. This is hidden for rally points, where the name says everything.</summary>
    [Scene] public SceneObject head;

    [Scene] public KeepsRoom armyRoom;
    [Scene] public SceneObject marchTitle, broArmyTitle, battlingTitle, nobodyHere;
    [Scene("marchList")] public List<RTSMarchElement> marchItemList;
    [Scene("broArmyList")] public List<SceneObject> broArmyItemList;
    [Scene("battlingList")] public List<RTSBattlingInfo> battlingItemList;

    /// <summary>
    /// The place's records: its settings, what everybody sees, what the player and his brotherhood have
    /// there, and its holder. A record that doesn't exist is null.
    /// </summary>
    public XSONObject staticPointer, dynCityPointer, dynPlayerPointer, dynBroPointer, ownerInfo;
    /// <summary>
    /// The kind of gift, stored by showBonus at each refresh. OnFrame reads it to decide whether
    /// there is a weapon countdown to update.
    /// </summary>
    public string buffType;

    private RTSMap rtsMap => u.rtsMap;

    /// <summary>
    /// An empty id means that nobody holds the place; the checks below rely on that.
    /// </summary>
    private string owner => ownerInfo.Text("uuid");

    /// <summary>Called when the popup opens, and each time that something has changed on the map.</summary>
    public override void OnEnabled()
    {
        initPointers();
        // Without settings, initPointers has already logged the error and hidden the popup, and
        // the next line would read from a missing record.
        if (staticPointer is null) return;
        cityIconImage.Sprite = u.getSprite(staticPointer.Text("icon"));
        cityNameText.Value = getLocationName();
        nationIconImage.Sprite = u.getSprite(staticPointer.Text("co") is { Length: > 0 } country ? country : "quorvel");
        var type = dynCityPointer.Text("cityType");
        cityTypeText.Value = $"{i.lng.getText("CityType")} : {i.lng.getText(type switch { "" or "normal" => "NormalCity", "base" => "PlayerBase", _ => type })}";
        head.Active = !UIEngine.isRallyPoint(rtsMap.activeLocationID);
        showBonus();
        attackDiffTitleText.Value = i.lng.getText("AttackDifficulty");
        updateStars(Defence.StarsOf(dynCityPointer.Int("deployTotal"), dynCityPointer["battleKeys"]?.Count ?? 0));
        // An empty key means that there is nothing to say about the odds: the text is then
        // cleared, so that it doesn't keep the verdict on the place shown before.
        var key = rtsMap.getOdds(rtsMap.activeLocationID, rtsMap.armyWorth);
        odds.Value = key == "" ? "" : i.lng.getText(key);
        odds.Color = u.toastMsg.getColor(key switch { "NobodyDefends" or "ClearlyStronger" => "green", "ClearlyWeaker" => "red", _ => "normal" });
        showOwner();
        memoText.Value = dynCityPointer.Text("memo");
        memoText.Instead = memoText.Value == "" ? i.lng.getText("MemoHint") : null;
        memoBtnTitleText.Value = i.lng.getText("BtnAnnounce");
        // Both properties get the same value, so the button is visible and usable for the holder
        // alone. The next line reads Interactable again: the holder sees the panel even while his
        // memo is empty, others only if there is something to read.
        memoBtnCtl.Object.Active = memoBtnCtl.Interactable = owner == i.d.uuid;
        memoPanel.Active = memoBtnCtl.Interactable || memoText.Value != "";
        showArmies();
        // Sets the clocks at once, so that they don't show the times of the previously chosen
        // place until the next frame.
        OnFrame();
    }

    public override void OnDisabled()
    {
        armyRoom.holds = false;
        marchItemList.Close();
    }

    public virtual void initPointers()
    {
        // If no place is chosen, the lookups get an empty id instead of null. A place without
        // settings ends in the error below, which hides the popup.
        var id = rtsMap.activeLocationID ?? "";
        staticPointer = i.d.db.At("gameSettings", "RTSLocations", id);
        (dynCityPointer, dynPlayerPointer, dynBroPointer) = (rtsMap.getCity(id), rtsMap.getPlayerCity(id), rtsMap.getBroCity(id));
        ownerInfo = dynCityPointer.At("ownerInfo");
        if (staticPointer is not null) return;
        xDebug.LogError($"this.u.rtsMap.activeLocationID {id} 不存在");
        Object.Active = false;
    }

    public virtual void updateStars(int starCount) => diffStars.Light(starCount);

    public virtual string getLocationName() => i.lng.getText(UIEngine.isRallyPoint(rtsMap.activeLocationID) ? "rally" : rtsMap.activeLocationID);

    public override void OnFrame()
    {
        // If nobody holds the place, the text that showOwner wrote stays.
        if (owner != "")
        {
            var held = rtsMap.now - ownerInfo.Long("occupiedSince");
            u.showCountdown(occupiedTimeText, held, $"{i.lng.getText("Occupied")} {u.getCountdownDenseText(held)}");
            // The popup already shows the words "Held for" in front of this time.
            occupiedTimeText.Instead = u.getCountdownDenseText(held);
        }
        if (buffType != "weapon") return;
        weaponCountdownText.Object.Active = owner == i.d.uuid;
        // Despite its name, weaponAvailableUntil is the time at which the weapon will be ready. If
        // it is 90,000 ms ahead, left is 90,000. If it is 0, left is -1 and the text is "-:-:-".
        // That text depends on the stored value, not on left, so a time that has passed still gets
        // the "+1" text.
        var left = dynPlayerPointer.Long("weaponAvailableUntil") is > 0 and var ready ? ready - rtsMap.now : -1;
        u.showCountdown(weaponCountdownText, left, dynPlayerPointer.Long("weaponAvailableUntil") == 0 ? "-:-:-" : $"+1 {u.getCountdownDenseText(left)}");
    }

    private void showBonus()
    {
        buffType = dynCityPointer.Text("buffType");
        bonusTitleText.Value = i.lng.getText("Buff");
        bonusTitleText.Instead = i.lng.getText("PlaceBonus");
        pointsBonusNrText.Value = $"+{u.getNumberText(dynCityPointer.Int("points"))} {i.lng.getText("Medal")}";
        pointsBonusNrText.Instead = $"{i.lng.getText("Medal")} +{u.getNumberText(dynCityPointer.Int("points"))}";
        // The strings must match buffType exactly. With an empty or unknown kind, all nine rows
        // are hidden.
        foreach (var (kind, row) in new[]
        {
            ("money", moneyBonusUI), ("material", materialBonusUI), ("civilizationRes", civilizationResBonusUI), ("gem", gemBonusUI), ("honor", honorBonusUI),
            ("atk", atkBonusUI), ("hp", hpBonusUI), ("speed", speedBonusUI), ("weapon", weaponBonusUI),
        }) row.Active = buffType == kind;
        var (left, control, minute) = (dynCityPointer.Long("resLeft"), i.d.db.At("gameSettings", "RTSControl"), $" /{i.lng.getText("Min")}");
        // The rate is what is left divided by resBuffBase, rounded down: 1,000 left with a base of
        // 300 shows +3 per minute. The check for a base above 0 prevents a division by zero;
        // without such a base, the text isn't touched.
        if (yields.Contains(buffType) && control.Long("resBuffBase") is > 0 and var share)
            (buffType switch { "money" => moneyBonusNrText, "material" => materialBonusNrText, _ => civilizationResBonusNrText }).Value = $"+{u.getNumberText(left / share)}{minute}";
        // Honor comes in fractions, so this divides as float and keeps three decimals: 50 left
        // with a base of 400 shows +0.125.
        if (control.Long("honorBuffBase") is > 0 and var part) honorBonusNrText.Value = $"+{left / (float)part:0.000}{minute}";
        var percent = $" +{dynCityPointer.Int("buffNr")} %";
        atkBonusNrText.Value = i.lng.getText("atk") + percent;
        hpBonusNrText.Value = i.lng.getText("health") + percent;
        speedBonusNrText.Value = i.lng.getText("MarchSpeed") + percent;
        weaponCountdownHintText.Value = i.lng.getText("RandomWeapon");
    }

    private void showOwner()
    {
        const string Nobody = "- -";
        var isHeld = owner != "";
        (occupiedTitleText.Value, occupiedTitleText.Instead) = isHeld ? (i.lng.getText("Occupied"), i.lng.getText("HeldFor")) : (i.lng.getText("NotOccupied"), null);
        ownerNameText.Value = isHeld ? ownerInfo.Text("username") : Nobody;
        ownerNationTitleText.Value = isHeld ? u.getCountryFullName(ownerInfo.Text("nation")) : Nobody;
        // Only the text for a free place is written here. For a held one, OnFrame writes the time.
        if (!isHeld) (occupiedTimeText.Value, occupiedTimeText.Instead) = (Nobody, null);
        show(ownerNationImage, isHeld ? ownerInfo.Text("nation") : "");
        // Null if the holder has no brotherhood id, even if his record contains a brotherhood. The
        // name then becomes dashes, and the icon is hidden because its sprite name is empty.
        var brotherhood = ownerInfo.Text("ubid") == "" ? null : ownerInfo.At("brotherhood");
        ownerBroNameText.Value = brotherhood is null ? Nobody : brotherhood.Text("brotherhoodName");
        occupiedTimeText.Object.Active = ownerNameText.Object.Active = ownerNationTitleText.Object.Active = isHeld;
        ownerBroNameText.Object.Active = brotherhood is not null;
        show(ownerBroIconImage, brotherhood.Text("brotherhoodIcon"));

        void show(Image image, string sprite)
        {
            image.Sprite = u.getSprite(sprite == "" ? "none" : sprite);
            image.Object.Active = sprite != "";
        }
    }

    private void showArmies()
    {
        // This must come before ShowMarches, because it asks whether the previous refresh left a
        // march in the first row. It needs at least one row in the list.
        armyRoom.holds = marchItemList[0].Object.Active;
        marchTitle.Active = marchItemList.ShowMarches(dynCityPointer, dynPlayerPointer, dynBroPointer) > 0;
        // The player's own army comes first, then those of his brotherhood. At gives null for a
        // missing record, and isArmy drops it.
        XSONObject[] armies = [.. new[] { dynPlayerPointer.At("deployData") }.Concat(dynBroPointer.At("deployData")?.list ?? []).Where(isArmy)];
        broArmyTitle.Active = armies.Length > 0;
        // The rows are fixed in number: spare ones are hidden, and armies beyond the last row
        // aren't listed. With two armies and five rows, rows 0 and 1 are filled and the other
        // three hidden.
        for (var at = 0; at < broArmyItemList.Count; at++)
        {
            var row = broArmyItemList[at];
            if (at < armies.Length)
            {
                var army = row.GetInChildren<RTSArmyElement>();
                // The data must be set before updateUI, which draws the row from it.
                army.sourceData = armies[at];
                army.updateUI();
            }
            row.Active = at < armies.Length;
        }
        var battles = dynCityPointer.At("battleKeys");
        battlingTitle.Active = battles?.Count > 0;
        for (var at = 0; at < battlingItemList.Count; at++)
        {
            var row = battlingItemList[at];
            if (at < (battles?.Count ?? 0)) row.sourceData = battles[at];
            row.Object.Active = at < (battles?.Count ?? 0);
            // Called directly, so that a row that was already visible also shows its new
            // sourceData.
            if (row.Object.Active) row.OnEnabled();
        }
        // Reads the three titles set above, so it must stay last.
        nobodyHere.Active = !marchTitle.Active && !broArmyTitle.Active && !battlingTitle.Active;
    }

    /// <summary>
    /// A record counts as an army if it has at least one of the three fields, whatever they
    /// contain.
    /// </summary>
    private static bool isArmy(XSONObject troops) => troops is not null && (troops.HasField("units") || troops.HasField("special") || troops.HasField("general"));
}
