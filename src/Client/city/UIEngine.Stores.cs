using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>How the player gets more space for his resources: with larger or additional stores, such as treasuries and warehouses.</summary>
public partial class UIEngine
{
    /// <summary>
    /// Takes the player to the smallest store that can grow now. If none can, it takes him to the shop, where he can buy another store. If the palace
    /// doesn't allow another one, it takes him to a store that is already growing.
    /// </summary>
    public virtual void enlargeStore(string resource)
    {
        var room = new StoreRoom(i, resource);
        if (room.building is not { } type) return;
        if (!room.canGrow)
        {
            toast(getHoldsText(room), "red");
            return;
        }
        ctlRoomUI?.Object.Active = false;
        var stores = storesOf(type);
        var growing = stores.Find(id => building(id).Flag("upgrading"));
        if (stores.Find(canGrowNow) is { } next) openUpgrade(next);
        else if (new BuildTerms(i, type) is { isFull: false, hasPalace: true }) openBuildingShop(type);
        else if (growing is not null) chooseBuilding(growing);
        // Now only a higher level of the palace helps, and the upgrade screen says so.
        else if ((stores.Find(id => nextLevel(id).exists) ?? palaceObj?.Name) is { } last) openUpgrade(last);
    }

    /// <summary>The text that says how much the stores can hold.</summary>
    internal string getHoldsText(in StoreRoom room) => text(room.building + "Holds").Replace("[1]", getNumberText(room.size));

    /// <summary>
    /// How much material it costs to enlarge a store or to build another one. Null if the player can do neither
    /// now, or if a store is already growing.
    /// </summary>
    internal long? getStorePrice(string resource)
    {
        var type = new StoreRoom(i, resource).building;
        var stores = storesOf(type);
        if (stores.Exists(id => building(id).Flag("upgrading"))) return null;
        if (stores.Find(canGrowNow) is not { } next) return new BuildTerms(i, type) is { isFull: false, hasPalace: true, canPay: true } another ? another.price : null;
        return i.getBuildingUpgradeQuota() > 0 && nextLevel(next) is { met: true } terms ? terms.price : null;
    }

    /// <summary>All stores of a type, the smallest first.</summary>
    private List<string> storesOf(string type) => [.. i.d.db.At("buildings").keys.Where(id => typeOf(id) == type).OrderBy(getBuildingLvNumberByBID)];

    private bool canGrowNow(string id) => !building(id).Flag("upgrading") && nextLevel(id) is { exists: true, hasPalace: true };

    private UpgradeTerms nextLevel(string id) => new(i, typeOf(id), getBuildingLvNumberByBID(id) + 1);

    /// <summary>
    /// Opens the screen that shows what a building's next level requires and improves. If the building is already growing or has no next level, this
    /// shows the building with its buttons instead. If too many other buildings are growing, a message says so.
    /// </summary>
    public virtual void openUpgrade(string buildingID)
    {
        if (building(buildingID).Flag("upgrading") || !nextLevel(buildingID).exists)
        {
            chooseBuilding(buildingID);
            return;
        }
        if (i.getBuildingUpgradeQuota() < 1)
        {
            toast(text("UpgradeBuildingLimit").Replace("[1]", i.getBuildingMaxUpgrade().ToString()), "red");
            return;
        }
        activeBuildingObj = buildingObj(buildingID);
        setPopupUI(buildingUpgradeUI, buildingID);
        unsetPopupButtons(false);
    }

    /// <summary>Shows a building together with its buttons.</summary>
    public virtual void chooseBuilding(string buildingID)
    {
        if (buildingObj(buildingID) is not { } shown) return;
        unsetPopupUI();
        choose(shown);
    }

    /// <summary>Opens the list of all buildings, scrolled to the given type.</summary>
    public virtual void openBuildingShop(string type)
    {
        var shop = Stage.Screens.Find("shopBuildingUI");
        unsetPopupButtons(false);
        setPopupUI(shop, "");
        shop.GetInChildren<ScrollView>().ScrollTo(Stage.Screens.Find("shopBuildingUI/" + type));
    }

    private SceneObject buildingObj(string buildingID) =>
        buildingUIRoot.Children.FirstOrDefault(item => item.Get<Building>() is { b: true } building && building.buildingID == buildingID);
}
