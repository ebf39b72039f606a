using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Buys a building and puts it on open ground, where the player can move it until he confirms its place.</summary>
public class BtnBuild : GameBehaviour, IPointerDown
{
    /// <summary>The type of building that this row of the shop sells.</summary>
    public string buildType;

    /// <summary>Whether the player may have one more building of this type and can pay for it. The row of the shop sets this.</summary>
    public bool canBuild;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (canBuild) doBuild(buildType);
    }

    public virtual void doBuild(string type)
    {
        if (u.moveLock)
        {
            xDebug.Log("当前有正在移动的建筑，不能建造");
            return;
        }
        var price = (int)new BuildTerms(i, type).price;
        if (!i.payPlacing(price))
        {
            xDebug.Log("资源不足");
            return;
        }
        var building = u.addBuilding(type, u.isInView(u.clickPosition) ? u.clickPosition : u.middleOfView);
        building.Object.Position = u.ctlBackLayer.propose(building.Object.Position, building.Object.Size);
        building.setVaribles(true, type, price, "");
        building.init();
        building.findRoom();
        i.syncLocalDB();
        building.bringIntoView();
        u.unsetPopupUI();
        u.allowPopup = false;
    }
}
