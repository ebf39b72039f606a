using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The king's screen: his policies, his equipment, and what both are made of.</summary>
public class CtlKingAdvantageUI2 : GameBehaviour
{
    [Scene("policyUI")] public CtlKingAdvantageUI ctlPolicyUI;
    [Scene("equipmentUI")] public CtlKingAdvantageUI ctlEquipmentUI;
    [Scene("kingItemUI")] public CtlKingItemUI ctlItemUI;
    [Scene("kingAdvantageUpgradeUI")] public CtlKingAdvantageUpgradeUI ctlUpgradeUI;
    [Scene("kingItemExchangeUI")] public CtlKingItemExchangeUI ctlExchangeUI;

    /// <summary>Something of the king's has changed: what shows it fills itself again, in the next frame or once it is opened.</summary>
    public bool needUpdate;

    /// <summary>What opens now fills itself.</summary>
    public override void OnEnabled()
    {
        needUpdate = false;
        u.ctlNoticeUI?.startNotice("n35");
    }

    /// <summary>Opened again, it begins without the windows over it.</summary>
    public override void OnDisabled() => ctlUpgradeUI.Object.Active = ctlExchangeUI.Object.Active = false;

    public override void OnFrame()
    {
        if (!needUpdate) return;
        needUpdate = false;
        ctlPolicyUI.needUpdate = ctlEquipmentUI.needUpdate = ctlItemUI.needUpdate = ctlUpgradeUI.needUpdate = ctlExchangeUI.needUpdate = true;
    }
}
