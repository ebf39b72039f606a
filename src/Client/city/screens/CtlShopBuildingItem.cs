using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>A type of building in the shop: how many the player has and may have, and what one more requires.</summary>
public class CtlShopBuildingItem : LiveView, IPointerClick
{
    [Scene] public Text buildingName, buildingLimit, info, earned;
    [Scene] public Image buildingIcon;
    [Scene] public Requirement requireMaterial, requirePalace;
    [Scene] public BtnBuild btnBuild;

    /// <summary>Shades the row while the palace allows no more buildings of this type.</summary>
    [Scene] public SceneObject veil;

    /// <summary>Shown instead of the price when no level of the palace would allow another building of this type.</summary>
    [Scene] public SceneObject allBuilt;

    /// <summary>Shown on the building's picture while the player has none of this type and the palace's level is too low for the first one.</summary>
    [Scene] public SceneObject @lock;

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
        if (i.d?.db.At("buildings") is null) return;
        var terms = new BuildTerms(i, buildType);
        buildingLimit.Value = terms.count + "/" + terms.limit;

        var ready = requireMaterial.Show(u.getResourceIcon("material"), terms.price.ToString(), "", terms.canPay);
        // If the limit is reached and hasPalace is false, a higher level of the palace would allow another building.
        allBuilt.Active = terms.isFull && terms.hasPalace;
        requireMaterial.Object.Active = !allBuilt.Active;
        requirePalace.Object.Active = buildType != "Palace" && !allBuilt.Active;
        if (requirePalace.Object.Active)
        {
            var needed = terms.palaceLv;
            ready &= requirePalace.Show(u.getBuildingSprite("Palace", needed), i.lng.getText("TownHallLv") + " " + needed, "", terms.hasPalace);
        }

        earned.Value = terms.isFull || !terms.hasPalace ? "" : u.getEarnedIn(("material", terms.price)) ?? "";
        veil.Active = terms.isFull;
        @lock.Active = terms.count == 0 && !terms.hasPalace;
        Object.Get<Panel>().ShowReady(ready && !terms.isFull);
        if (terms.isFull) grayAll();
        else if (ready) enableAll();
        else grayButtonOnly();
    }

    public virtual void OnPointerClick(PointerEvent pointer) => btnBuild.OnPointerDown(pointer);

    public virtual void grayAll() => allow(Pressable.Unavailable, false);
    public virtual void grayButtonOnly() => allow(Pressable.Available, false);
    public virtual void enableAll() => allow(Pressable.Available, true);

    private void allow(SKColorF pictures, bool canBuild)
    {
        buildingIcon.Color = requireMaterial.icon.Color = requireMaterial.check.Color = pictures;
        btnBuild.canBuild = canBuild;
        btnBuild.Object.AllowOrClear(canBuild);
    }
}
