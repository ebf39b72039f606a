using Quorvel.Engine;
using SkiaSharp;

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
        var palaceLv = buildings.Int("palaceLv");
        var (count, limit) = (buildings.Int(Building.counter(buildType, "Nr")), limitAt(palaceLv));
        buildingLimit.Value = count + "/" + limit;

        var price = i.d.db.Long("Buildings", buildType, "lv1", "buildMaterial");
        var ready = requireMaterial.Show(u.getResourceIcon("material"), price.ToString(), "", i.d.db.Long("playerInfo", "material", "curPoints") >= price);
        if (buildType == "Palace") requirePalace.Object.Active = false;
        else
        {
            var needed = palaceFor(count, palaceLv);
            ready &= requirePalace.Show(u.getBuildingSprite("Palace", needed), i.lng.getText("TownHallLv") + " " + needed, "", palaceLv >= needed);
        }

        if (count >= limit) grayAll();
        else if (ready) enableAll();
        else grayButtonOnly();
    }

    public virtual void grayAll() => allow(Pressable.Unavailable, false);
    public virtual void grayButtonOnly() => allow(Pressable.Available, false);
    public virtual void enableAll() => allow(Pressable.Available, true);

    /// <summary>How many may stand beside a palace of that level.</summary>
    private int limitAt(int palaceLv) => buildType == "Palace" ? 1 : i.d.db.Int("Buildings", "Palace", "lv" + palaceLv, "max" + buildType);

    /// <summary>The palace's level that one more takes: a later one than the first's when the player has all that he may have now.</summary>
    private int palaceFor(int count, int palaceLv)
    {
        var first = i.d.db.Int("Buildings", buildType, "lv1", "unlockPalaceLv");
        for (var lv = palaceLv; i.d.db.At("Buildings", "Palace", "lv" + lv) is not null; lv++)
            if (limitAt(lv) > count) return lv == palaceLv ? first : Math.Max(first, lv);
        return first;
    }

    private void allow(SKColorF pictures, bool canBuild)
    {
        buildingIcon.Color = pictures;
        foreach (var need in (ReadOnlySpan<Requirement>)[requireMaterial, requirePalace]) need.icon.Color = need.check.Color = pictures;
        btnBuild.canBuild = canBuild;
        btnBuild.Object.Allow(canBuild);
    }
}
