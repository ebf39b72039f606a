using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What a building's next level requires and improves. The upgrade button appears only when nothing is missing.</summary>
public class CtlBuildingPopupUpgrade : LiveView
{
    [Scene] public Text title, buildingLv, buildingNextLv, upgradeNotice, upgradeTime;
    [Scene] public Image buildingIcon;
    [Scene] public Requirement requireMaterial, requirePalace, requirePrestige, requireUnitStar, requireCivilization;
    [Scene] public SceneObject upgradeButton, shopButton, questButton, wayButton;
    [Scene] public Text wayTitle;
    [Scene] public List<CtlBuildingGain> gains;
    [Scene] public StoreHint storeHint;
    [Scene("mainUI/waiting")] public CtlWaiting waiting;

    public override void updateUI()
    {
        if (i.d?.db.At("buildings", u.activeBuildingID ?? "") is null) return;
        showBuildingInfo();
        if (u.isActiveBuildingMaxLv()) return;
        var ready = u.getActiveBuildingType() == "Palace" ? showPalaceInfo() : showUpgradeInfo();
        upgradeButton.Active = ready;
        // When the warehouses can't hold the price, buying material doesn't help.
        var canSave = !storeHint.ShowPrices(("material", u.getActiveBuildingUpgradePrice()));
        shopButton.Active = canSave && !u.getActiveBuildingUpgradeMaterialCheck();
        // Upgrading the palace requires a certain player level, which quests help to reach.
        questButton.Active = !ready && canSave && !shopButton.Active && u.getActiveBuildingType() == "Palace";
        wayButton.Active = canSave && !shopButton.Active && way.Title is not null;
        if (wayButton.Active) wayTitle.Value = way.Title;
    }

    /// <summary>Opens the screen where the player gets what is missing besides material: a higher level of the palace, a civilization, or stars.</summary>
    public virtual void followWay() => way.Go();

    private (string Title, Action Go) way => u.getActiveBuildingType() switch
    {
        "Palace" => default,
        _ when !u.getActiveBuildingUpgradePalaceCheck() => (i.lng.getText("BuildingUpgrade").Replace("[1]", u.getBuildingNameByType("Palace")), () => u.openUpgrade(u.palaceObj.Name)),
        _ when !u.getActiveBuildingUpgradeCivCheck() => (i.lng.getText("Civilization"), () => u.goOnTo(u.civilizationUI, wayButton)),
        "Barrack" when !u.getActiveBarrackUnitStarCheck() => (i.lng.getText("BtnInventory"), () => u.goOnTo(u.inventoryUI, wayButton)),
        _ => default,
    };

    public virtual void showBuildingInfo()
    {
        var id = u.activeBuildingID;
        title.Value = i.lng.getText("BuildingUpgrade").Replace("[1]", u.getBuildingNameByBID(id));
        buildingIcon.Sprite = u.getBuildingSpriteByBID(id);
        buildingLv.Value = u.getBuildingLvByBID(id);
        buildingNextLv.Value = u.getGreenText(u.getBuildingUpgradeLvByBID(id));
        upgradeNotice.Value = u.getBuildingUpgradeNoticeByBID(id);
        // Players upgrade the palace because it unlocks whole parts of the game, so these are listed first.
        var opens = u.getActiveBuildingType() == "Palace" ? waiting.Promise(i.d.db.Int("buildings", id, "lv") + 1) : "";
        upgradeNotice.Instead = opens == "" ? null : opens + "\n" + upgradeNotice.Value;
        var saved = Round.ToInt((1 - i.bm.getKingBuildingTimeBuff(u.getActiveBuildingType())) * 100);
        var time = u.getBuildingUpgradeTimeByBID(id);
        (upgradeTime.Value, upgradeTime.Instead) = (time + u.getGreenText($" - {saved}%"), saved == 0 ? time : null);
        var more = u.getActiveBuildingGains();
        for (var at = 0; at < gains.Count; at++) gains[at].Show(more.ElementAtOrDefault(at));
    }

    /// <summary>Shows what the palace's next level requires. True when nothing is missing.</summary>
    public virtual bool showPalaceInfo()
    {
        hide(requirePalace, requireUnitStar, requireCivilization);
        return showMaterial() & requirePrestige.Show(u.getSprite("Lv"), u.getActiveBuildingUpgradePrestige(), u.getCurrentLv(), u.getActiveBuildingUpgradePrestigeCheck());
    }

    /// <summary>Shows what the next level of any other building requires. True when nothing is missing.</summary>
    public virtual bool showUpgradeInfo()
    {
        hide(requirePrestige);
        var ready = showMaterial()
            & requirePalace.Show(u.getActiveBuildingUpgradePalaceIcon(), u.getActiveBuildingUpgradePalace(), "Lv. " + i.d.db.Int("buildings", "palaceLv"), u.getActiveBuildingUpgradePalaceCheck());

        if (u.getActiveBuildingUpgradeCiv() is not "0" and var civilization)
        {
            ready &= requireCivilization.Show(u.getResourceIcon("civilizationRes"), civilization, "", u.getActiveBuildingUpgradeCivCheck());
            var (kind, needed) = (i.lng.getText("Civilization"), requireCivilization.needed);
            needed.Instead = i.lng.isArabic ? null : needed.Value.Replace(kind + " ", kind + ": ");
        }
        else hide(requireCivilization);

        if (u.getActiveBuildingType() == "Barrack")
            ready &= requireUnitStar.Show(u.getActiveBarrackUnitIcon(), u.getActiveBarrackUnitStar(), u.getActiveBarrackWayToStar(), u.getActiveBarrackUnitStarCheck());
        else hide(requireUnitStar);
        return ready;
    }

    private bool showMaterial() =>
        requireMaterial.Show(u.getResourceIcon("material"), u.getResourceShowName("material") + " " + u.getActiveBuildingUpgradeMaterial(), u.getCurrentMaterial(), u.getActiveBuildingUpgradeMaterialCheck(),
            u.getEarnedIn(("material", u.getActiveBuildingUpgradePrice())));

    private static void hide(params ReadOnlySpan<Requirement> rows)
    {
        foreach (var row in rows) row.Object.Active = false;
    }
}

/// <summary>A value that the next level raises.</summary>
public class CtlBuildingGain : GameBehaviour
{
    private const float Name = 116, LongName = 160;

    [Scene] public Text what, now, more;

    public void Show(Gain gain)
    {
        Object.Active = gain is not null;
        if (gain is null) return;
        (what.Value, now.Value, more.Value) = (gain.Name, gain.Now, gain.More);
        // A short number, such as a count of buildings, leaves more space for the name.
        what.Object.PlaceBox(0, 0, gain.Now.Length < 3 ? LongName : Name, what.Object.Height, Anchor.TopLeft);
    }
}
