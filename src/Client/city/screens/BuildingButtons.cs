using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>Opens a screen for the chosen building.</summary>
public class BtnBuildingPopupBtnOpen : GameBehaviour, IPointerDown
{
    private static readonly SKColorF AtWar = new(0.9f, 0, 0, 1);

    public SceneObject targetUI;

    /// <summary>Whether the button leads to the brotherhood's war. Such a button works only if the player has a brotherhood.</summary>
    public bool isBroWar;

    public override void OnEnabled() => OnFrame();

    public override void OnFrame()
    {
        Object.Allow(!isBroWar || i.isPlayerInBrotherhood());
        if (isBroWar) Object.GetInChildren<Text>().Color = i.isBrotherhoodInWar() ? AtWar : Pressable.Available;
    }

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        u.setPopupUI(targetUI, u.activeBuildingID);
        u.unsetPopupButtons(false);
    }
}

/// <summary>Lets the player move the chosen building, as if he had held it down for long enough.</summary>
public class BtnBuildingMove : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer)
    {
        var building = u.activeBuildingObj.Get<CtlBuildingAnimation>();
        building.keptdowntime = 99;
        building.checkMove();
        building.keptdowntime = 0;
    }
}

/// <summary>Opens the upgrade screen of the chosen building. The button is dimmed while no more buildings can be upgraded at the same time.</summary>
public class BtnBuildingUpgrade : GameBehaviour, IPointerDown
{
    public override void OnEnabled() => OnFixedStep();

    public override void OnFixedStep() => Get<Image>().Color = i.getBuildingUpgradeQuota() < 1 ? Pressable.Unavailable : Pressable.Available;

    public virtual void OnPointerDown(PointerEvent pointer) => u.openUpgrade(u.activeBuildingID);
}

/// <summary>Starts to upgrade the building whose screen is open.</summary>
public class BtnDoBuildingUpgrade : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer)
    {
        u.activeBuildingObj?.Get<Building>()?.upgrade();
        u.unsetPopupUI();
    }
}

/// <summary>Offers to finish the upgrade of the chosen building at once for gems.</summary>
public class BtnBuildingFinishNow : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer)
    {
        i.gemRequestFinishBuilding("finishBuilding", u.activeBuildingID, i.lng.getText("GemRequestBuilding"));
        u.unsetPopupButtons(true);
    }
}

/// <summary>Makes the chosen bank print money.</summary>
public class BtnBuildingPrint : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (u.activeBuildingObj?.Get<Bank>() is not { } bank || !bank.print()) return;
        i.sync.setBuilding();
        u.tellAlchemy(bank.buildingID);
    }
}
