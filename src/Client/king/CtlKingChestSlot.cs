using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A place for a chest: locked, free, or with a chest that waits, opens or is open.</summary>
public class CtlKingChestSlot : GameBehaviour
{
    /// <summary>The picture for each way to earn a chest. If no more chests can come today, a clock is shown instead.</summary>
    private static readonly Dictionary<string, string> signs = new()
    {
        ["campaign"] = "btnHistory", ["match"] = "btnBattle", ["worldWar"] = "btnWorld", ["share"] = "btnPicture", ["special"] = "TreasureChest",
    };

    [Scene("slotBG")] public Image slotBGImage;
    [Scene] public SceneObject vipIcon, prepareTime;
    [Scene("icon")] public Animator chestAnimator;
    [Scene("icon")] public Image iconImage;
    [Scene("title")] public Text titleText;
    [Scene("prepareNumber")] public Text prepareNumberText;
    [Scene] public SceneObject unlockCover, needOccupyCover, countdownCover, cooldownCover;
    [Scene] public Image source, opener;
    [Scene("unlockHint")] public Text unlockHintText;
    [Scene("needOccupyHint")] public Text needOccupyHintText;
    [Scene("countdownNumber")] public Text countdownNumberText;
    [Scene("openPrice")] public Text openPriceText;
    [Scene("cooldownNumber")] public Text cooldownNumberText;

    public CtlKingChestUI ctlKingChestUI;
    public int slotIndex;

    /// <summary>Whether the place can be used, and whether there is a chest on it.</summary>
    public bool unlocked, occupied;

    /// <summary>
    /// Two indexes into the screen's lists: one for the level that unlocks this place, and one for the kind of chest that the free place suggests.
    /// The second index is -1 if the place suggests none.
    /// </summary>
    public int unlockIndex, addConditionIndex = -1;

    /// <summary>Whether the chest has opened, so that the player can empty it.</summary>
    public bool readyToActivate;

    private long second;
    private OnePress once;

    /// <summary>Whether sharing a picture would earn a chest for this place. If so, a press offers to share a picture.</summary>
    private bool leadsToShare => addConditionIndex >= 0 && ctlKingChestUI.chestAddConditions[addConditionIndex].Text("unlockType") == "share";

    private bool isOpening => i.chests.Flag("openingChest");
    private bool opensHere => isOpening && i.chests.Int("openingChestID") == slotIndex;

    public virtual void updateUI()
    {
        var level = unlocked ? null : ctlKingChestUI.slotUnlockConditions[unlockIndex];
        Object.Active = unlocked || level is not null;
        if (!Object.Active) return;
        var chest = occupied ? i.chestAt(slotIndex) : null;
        slotBGImage.SpriteName = chest.Text("type") == "specialChest" ? "itemOrangeBG" : "itemPurpleBG";
        (iconImage.Object.Active, vipIcon.Active) = (occupied, chest.Text("type") == "vipChest");
        (unlockCover.Active, needOccupyCover.Active) = (!unlocked, unlocked && !occupied);
        if (level is not null) (unlockHintText.Value, opener.Sprite) = (u.getUnlockingLevel(level), u.getUnlockingSign(level));
        var next = addConditionIndex < 0 ? "" : ctlKingChestUI.chestAddConditions[addConditionIndex].Text("unlockType");
        (needOccupyHintText.Value, source.SpriteName) = (getAddConditionDesc(next), signs.GetValueOrDefault(next, "Clock"));
        needOccupyHintText.Instead = addConditionIndex < 0 ? i.lng.getText("ChestsOfTomorrow") : null;

        readyToActivate = occupied && i.isChestReadyToActivate(slotIndex);
        // All chests wait for the one that is opening, but only the first of them says how long.
        cooldownNumberText.Object.Active = slotIndex == (i.chests.Int("openingChestID") == 0 ? 1 : 0);
        (countdownCover.Active, cooldownCover.Active) = (occupied && opensHere, occupied && isOpening && !opensHere);
        titleText.Value = !occupied || isOpening ? "" : i.lng.getText(readyToActivate ? "Open" : "Prepare");
        prepareTime.Active = occupied && !isOpening && !readyToActivate;
        if (prepareTime.Active) prepareNumberText.Value = u.getReadableTime(i.getChestPrepareTime(slotIndex));
        chestAnimator.Call(readyToActivate && !isOpening);
        // Open chests are gold. If there are none, chests that the player can start to open are gold instead. A place where sharing a picture earns a
        // chest is always gold.
        Get<Button>().ShowReady(occupied && !isOpening && readyToActivate == ctlKingChestUI.anyOpen || leadsToShare);
        Get<Button>().Interactable = occupied && (!isOpening || opensHere) || leadsToShare;
        second = -1;
        OnFrame();
    }

    /// <summary>Shows the time until the chest is open, and what it costs to open it at once.</summary>
    public override void OnFrame()
    {
        if (!occupied || !isOpening) return;
        var left = i.getChestOpenCountdown();
        // In the last half hour the countdown shows hundredths, so it changes in each frame.
        if (left / 1000 == second && left >= UIEngine.LastSpan) return;
        u.showCountdown(opensHere ? countdownNumberText : cooldownNumberText, left, i.getChestOpenCountdownStr());
        if (left / 1000 == second) return;
        second = left / 1000;
        openPriceText.Value = i.getChestOpenPrice().ToString();
    }

    public virtual string getAddConditionDesc(string source) => source switch
    {
        "campaign" => i.lng.getText("ChestCampaignUnlock"),
        "match" => i.lng.getText("ChestMatchUnlock"),
        "worldWar" => i.lng.getText("ChestWWUnlock"),
        "share" => i.lng.getText("ChestShareUnlock"),
        "special" => i.lng.getText("ChestSpecialUnlock"),
        _ => "",
    };

    /// <summary>Only the first click of a double click counts: the second one would offer to open the chest at once for gems.</summary>
    public virtual void press()
    {
        if (!once.Take(i)) return;
        if (leadsToShare) u.shareStartUI.Active = true;
        if (!occupied) return;
        if (isOpening)
        {
            if (opensHere) i.gemRequestOpenChest("openChest", slotIndex, i.lng.getText("OpenChestConfirm"));
        }
        else if (!i.isChestReadyToActivate(slotIndex))
        {
            i.prepareChest(slotIndex);
            u.ctlNoticeUI?.finishErrand(CtlNoticeUI.FirstChest);
        }
        else
        {
            u.ctlNoticeUI?.finishErrand(CtlNoticeUI.FirstTreasure);
            i.emptyChest(slotIndex);
        }
    }
}
