using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The king's screen: his policies, his equipment, and the materials for both.</summary>
public class CtlKingAdvantageUI2 : GameBehaviour
{
    [Scene("policyUI")] public CtlKingAdvantageUI ctlPolicyUI;
    [Scene("equipmentUI")] public CtlKingAdvantageUI ctlEquipmentUI;
    [Scene("kingItemUI")] public CtlKingItemUI ctlItemUI;
    [Scene("kingAdvantageUpgradeUI")] public CtlKingAdvantageUpgradeUI ctlUpgradeUI;
    [Scene("kingItemExchangeUI")] public CtlKingItemExchangeUI ctlExchangeUI;

    /// <summary>Set this after something about the king has changed. The open panels then fill themselves again.</summary>
    public bool needUpdate;

    /// <summary>Forgets earlier changes: the panels fill themselves when they open.</summary>
    public override void OnEnabled()
    {
        needUpdate = false;
        u.ctlNoticeUI?.startNotice("n35");
    }

    /// <summary>Closes the windows over the screen, so that it opens without them the next time.</summary>
    public override void OnDisabled() => ctlUpgradeUI.Object.Active = ctlExchangeUI.Object.Active = false;

    public override void OnFrame()
    {
        if (!needUpdate) return;
        needUpdate = false;
        ctlPolicyUI.needUpdate = ctlEquipmentUI.needUpdate = ctlItemUI.needUpdate = ctlUpgradeUI.needUpdate = ctlExchangeUI.needUpdate = true;
    }
}
