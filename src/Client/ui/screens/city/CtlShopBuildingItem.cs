/*
 * Fills one shop entry for the type in buildType and decides whether one more can be built.
 * OnEnabled writes what depends on the type alone, so buildType has to be set before then;
 * updateUI compares the player's data with the price and the palace level, and picks one of three
 * states, which allow applies to the pictures and the button.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A type of building in the shop: how many of it the player has and may have, and what one more takes.</summary>
public class CtlShopBuildingItem : LiveView
{
    [Scene] public Text buildingName, buildingLimit, info;
    [Scene] public Image buildingIcon;
    [Scene] public Requirement requireMaterial, requirePalace;
    [Scene] public BtnBuild btnBuild;

    public string buildType;

    public override void OnEnabled()
    {
        btnBuild.buildType = buildType;
        buildingName.Value = u.getBuildingNameByType(buildType);
        buildingIcon.Sprite = u.getBuildingSpriteByType(buildType);
        info.Value = u.getBuildingDescByType(buildType);
        base.OnEnabled();
    }

    public override void updateUI()
    {
        if (i.d?.db.At("buildings") is not { } buildings) return;
        var first = i.d.db.At("Buildings", buildType, "lv1");
        var palaceLv = buildings.Int("palaceLv");
        // The palace is limited to one. The limit of another type comes from the palace's own
        // settings: at palaceLv 3, "Camp" reads "maxCamp" under "lv3".
        var (count, limit) = (buildings.Int(Building.counter(buildType, "Nr")), buildType == "Palace" ? 1 : i.d.db.Int("Buildings", "Palace", "lv" + palaceLv, "max" + buildType));
        buildingLimit.Value = count + "/" + limit;

        var (price, unlockLv) = (first.Long("buildMaterial"), first.Int("unlockPalaceLv"));
        var ready = requireMaterial.Show(u.getResourceIcon("material"), u.getNumberText(price), "", i.d.db.Long("playerInfo", "material", "curPoints") >= price);
        // &= evaluates its right side even when the material is short, so the palace requirement
        // is still drawn.
        if (buildType == "Palace") requirePalace.Object.Active = false;
        else ready &= requirePalace.Show(u.getBuildingSprite("Palace", unlockLv), i.lng.getText("TownHallLv") + " " + unlockLv, "", palaceLv >= unlockLv);

        // The limit outranks the requirements: at 2/2 the pictures turn gray too, though both may
        // be met.
        if (count >= limit) grayAll();
        else if (ready) enableAll();
        else grayButtonOnly();
    }

    public virtual void grayAll() => allow(Pressable.Unavailable, false);
    public virtual void grayButtonOnly() => allow(Pressable.Available, false);
    public virtual void enableAll() => allow(Pressable.Available, true);

    private void allow(SkiaSharp.SKColorF pictures, bool canBuild)
    {
        buildingIcon.Color = pictures;
        foreach (var need in (ReadOnlySpan<Requirement>)[requireMaterial, requirePalace]) need.icon.Color = need.check.Color = pictures;
        btnBuild.canBuild = canBuild;
        btnBuild.Object.Allow(canBuild);
    }
}
