using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>A place of the battle map: its building, who holds it, who fights for it, and who marches to it.</summary>
public partial class RTSLocation : GameBehaviour, IPointerClick
{
    private static readonly SKColorF White = new(1, 1, 1, 1), Own = new(0, 1, 0, 1), Brotherhood = new(0, 0, 1, 1), AtWar = new(1, 0, 0, 1);

    public string locationID, locationType;

    [Scene("dome")] public Image domeImage;
    [Scene("cityIcon")] public Image cityIconImage;
    [Scene("bonusIcon")] public Image bonusIconImage;
    [Scene("nationIcon")] public Image nationIconImage;
    [Scene("bonusInfo")] public Text bonusInfoText;
    [Scene("occuName")] public Text occuNameText;
    [Scene("occupiedTime")] public Text occupiedTimeText;
    [Scene("ownNumber")] public Text ownNumberText;
    [Scene] public SceneObject battlingUI, shieldedUI, body, pill, ownTroops, chosen, details;

    /// <summary>The place's records: its settings, what everybody sees, what the player and his brotherhood have there, and its holder.</summary>
    public XSONObject staticPointer, dynCityPointer, dynPlayerPointer, dynBroPointer, ownerInfo;

    private RTSMap rtsMap => u.rtsMap;

    private bool isRally => UIEngine.isRallyPoint(locationID);

    private string owner => ownerInfo.Text("uuid");

    /// <summary>Called when the place is shown, and each time that something has changed there.</summary>
    public override void OnEnabled()
    {
        staticPointer = i.d.db["gameSettings"]["RTSLocations"]?[locationID];
        if (staticPointer is null)
        {
            xDebug.LogError($"locationID {locationID} 不存在");
            Object.Active = false;
            return;
        }
        if (rtsMap.arenaDataPointer is null) return;
        cityIconImage.Sprite = u.getSprite(staticPointer.Text("icon"));
        refreshDynamicData();
        fitZoom();
    }

    public virtual void refreshDynamicData()
    {
        if (arenaOfMarches != i.activeUAID) forget();
        (dynCityPointer, dynPlayerPointer, dynBroPointer) = (rtsMap.getCity(locationID), rtsMap.getPlayerCity(locationID), rtsMap.getBroCity(locationID));
        locationType = dynCityPointer.HasField("cityType") ? dynCityPointer.Text("cityType") : "normal";
        ownerInfo = dynCityPointer["ownerInfo"] ?? XSONObject.obj;
        showFight();
        showOwner();
        bonusInfoText.Value = getLocationName();
        var bonus = dynCityPointer.Text("buffType");
        bonusIconImage.Object.Active = bonus != "";
        if (bonus != "") bonusIconImage.Sprite = getBuffImage(bonus);
        var troops = dynPlayerPointer.At("deployData", "units")?.list.Sum(unit => unit.Long("own")) ?? 0;
        ownTroops.Active = troops > 0;
        ownNumberText.Value = u.getNumberText(troops);
        fitLabel(ownTroops, ownNumberText);
        showPoints();
        refreshMarches();
        tellChange();
        flyStrike();
    }

    /// <summary>Whether the player with the given id fights here. The key of a fight contains the ids of both sides.</summary>
    public virtual bool isPlayerInCityBattle(List<string> unionKeys, string uid) => unionKeys.Exists(key => key.Contains(uid, StringComparison.Ordinal));

    /// <summary>The id of a member of the player's brotherhood who fights here, or "" if there is none.</summary>
    public virtual string isBroMemberInCityBattle(List<string> unionKeys)
    {
        var fighters = unionKeys.SelectMany(key => key.Split(':').Take(2)).ToHashSet();
        return i.d.db["brotherhood"].At("members")?.keys.FirstOrDefault(fighters.Contains) ?? "";
    }

    public virtual Sprite getBuffImage(string buffName) => buffName switch
    {
        "honor" => u.getSprite("HonorSquare"),
        "money" or "material" or "civilizationRes" or "gem" => u.getResourceIcon(buffName),
        "atk" => u.getSprite("atkBonus"),
        "hp" => u.getSprite("hpBonus"),
        "speed" => u.getSprite("accelerate"),
        "weapon" => u.getSprite("bigBomb"),
        _ => u.getSprite(""),
    };

    /// <summary>The name of what a place gives its holder, in the player's language.</summary>
    public string getGiftName(string buffName) => i.lng.getText(buffName switch
    {
        "money" => "Gold",
        "material" => "Material",
        "civilizationRes" => "CivPoints",
        "gem" => "Gem",
        "honor" => "Honor",
        "hp" => "health",
        "speed" => "MarchSpeed",
        "weapon" => "StrategicWeapon",
        _ => buffName,
    });

    public virtual string getLocationName() => i.lng.getText(isRally ? "rally" : locationID);

    public override void OnFrame()
    {
        tellWeapon();
        var isChosen = rtsMap.activeLocationID == locationID;
        if (chosen.Active != isChosen)
        {
            chosen.Active = isChosen;
            showPoints();
        }
        // When the menu or popup is closed, the details disappear, so that they don't cover any armies.
        details.Active = isChosen && !isRally && rtsMap.opened is not null;
        if (!details.Active || owner == "") return;
        var held = rtsMap.now - ownerInfo.Long("occupiedSince");
        u.showCountdown(occupiedTimeText, held, $"{i.lng.getText("Occupied")} {u.getCountdownDenseText(held)}");
        occupiedTimeText.Instead = $"{i.lng.getText("HeldFor")} {u.getCountdownDenseText(held)}";
    }

    /// <summary>Opens the place's menu.</summary>
    public virtual void OnPointerClick(PointerEvent pointer)
    {
        xDebug.Log("location pointer down");
        Stage.Sound.PlayOnce("click");
        rtsMap.activeLocationID = locationID;
        xDebug.Log($"location pointer down 2 activeLocationID {locationID}");
        // The chosen place is drawn last, so that no other place covers it.
        Object.Index = Object.Parent.Children.Count - 1;
        rtsMap.openCityMenuUI();
    }

    private void showFight()
    {
        List<string> battles = [.. dynCityPointer["battleKeys"]?.keys ?? XSONObject.obj.keys];
        battlingUI.Active = battles.Count > 0;
        shieldedUI.Active = battles.Count == 0 && locationType == "rally";
        // Only a place without a holder keeps this color. For all others, showOwner chooses it.
        domeImage.Color = battles.Count == 0 ? White
            : dynPlayerPointer is not null && isPlayerInCityBattle(battles, i.d.uuid) ? AtWar
            : dynBroPointer is not null && isBroMemberInCityBattle(battles) != "" ? Brotherhood : White;
    }

    private void showOwner()
    {
        var isHeld = owner != "";
        nationIconImage.Sprite = u.getSprite(isHeld ? ownerInfo.Text("nation") : staticPointer.Text("co") is { Length: > 0 } country ? country : "quorvel");
        occuNameText.Value = isHeld ? ownerInfo.Text("username") : i.lng.getText("NotOccupied");
        if (!isHeld) (occupiedTimeText.Value, occupiedTimeText.Instead) = (dynCityPointer.Text("buffType") is { Length: > 0 } gift ? getGiftName(gift) : "", null);
        if (isHeld) domeImage.Color = owner == i.d.uuid ? Own : i.getUBID() is { Length: > 0 } brotherhood && ownerInfo.Text("ubid") == brotherhood ? Brotherhood : White;
        // A stranger's place has a different ring, whose picture already has the right color.
        domeImage.SpriteName = isHeld && domeImage.Color == White ? "placeRingTaken" : "placeRing";
    }
}
