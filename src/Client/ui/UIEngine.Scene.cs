using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Screens and widgets by their names in the scene. Those that no file describes yet stay null.</summary>
public partial class UIEngine
{
    [Scene(Optional = true)] public SceneObject
        startUI, registerUI, waitUI, waitTargetUI, maintenanceUI, announcementUI, vantorRedirectUI, infoPopup, tutorialUI, noticeUI, fpsUI, fastToastUI,
        mainUI, buildingUI, buildingPopupButtons, buildingInfoUI, buildingUpgradeUI, temp,
        shareStartUI, reviewStartUI, translationUI, dailyTaskUI, missionUI, missionTab, guideUI, messageUI, chatUI, donationUI, rewardUI,
        civilizationUI, researchUI, barrackTrainUI, trainSpyUI, marchSpyUI, inventoryUI, inventoryActivateUI, inventoryOperateUI,
        rankUI, casinoUI, vipLvUpUI, kingUI, kingAdvantageUpgradeUI, kingChestUI, specialChestClaimUI, councilUI,
        arenaUI, arenaMatchUI, battleUI, battleEntranceUI, expeditionUI, expeditionTrainUI,
        shopArenaUI, shopItemUI, shopBrotherhoodUI, shopEntranceUI, shopInventoryTab,
        broInitUI, broCreateUI, broJoinUI, broInfoUI, broApplicantsUI, broBarrackUI, broTrainUI, broInventoryUI, broBuffUI, broHallUI, broChatUI, broWarUI,
        broManageUI, broWantedUI, broBorrowUI, worldWarUI, wwDeployUI, wwPreDeployUI, rtsUI, rtsEntranceUI, throneInUI, throneInRTS, ProtraitMask,
        CNUpgradeNotice, ENUpgradeNotice, TWUpgradeNotice;

    [Scene("mainUI/uiButtons")] public SceneObject uiButtons;
    [Scene("mainUI/shopButton")] public SceneObject shopButton;
    [Scene("mainUI/battleButton")] public SceneObject battleButton;
    [Scene("mainUI/battleButtonInner")] public SceneObject battleButtonInner;
    [Scene("mainUI/UINormal")] public CtlNormal ctlNormal;
    [Scene("bgCam")] public CtlAudio ctlAudio;
    [Scene("arenaMatchUI", Optional = true)] public CtlArenaMatchUI ctlArenaMatchUI;
    [Scene("arenaUI", Optional = true)] public CtlArenaUI ctlArenaUI;
    [Scene("rankUI", Optional = true)] public CtlRankUI ctlRankUI;
    [Scene("translationUI", Optional = true)] public CtlTranslationUI ctlTranslationUI;
}
